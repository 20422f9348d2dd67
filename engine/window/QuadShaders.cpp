#include "engine/window/QuadShaders.h"

namespace Engine {
namespace {

constexpr const char* kQuadVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 texturePlace;
layout(location = 2) in vec4 cornerColor;
layout(location = 3) in vec2 shapePlace;
layout(location = 4) in float cornerFill;
uniform mat4 view;
uniform float height;
uniform vec4 tint;
uniform vec4 look;  // greyscale, brightness, frozen, additive
uniform vec4 part;  // of the picture
out vec2 place;
out vec2 shape;
out vec4 color;
flat out int fill;
#if WINDOWS
uniform mat4 windows[WINDOWS];
out vec2 inWindow[WINDOWS];
#endif

void main() {
  gl_Position = view * vec4(position, 1.0);
  fill = int(cornerFill + 0.5);
  if (fill == 3) {
    float pixel = (gl_Position.y / gl_Position.w * 0.5 + 0.5) * height;
    // Halves are frequent: all corners of a letter must go the same way.
    gl_Position.y = (floor(pixel + 0.513) / height * 2.0 - 1.0) * gl_Position.w;
  }
  shape = shapePlace;
  place = fill == 0 ? texturePlace * part.zw + part.xy : texturePlace;
  color = fill == 0 ? cornerColor * tint : cornerColor;
  color.rgb *= color.a;
  if (fill == 0) color *= vec4(look.yyy, 1.0 - look.w);
#if WINDOWS
  for (int i = 0; i < WINDOWS; i++) inWindow[i] = (windows[i] * vec4(position, 1.0)).xy;
#endif
}
)";

constexpr const char* kQuadPixelSource = R"(
in vec2 place;
in vec2 shape;
in vec4 color;
flat in int fill;
uniform sampler2D picture;
uniform sampler2D letters;
uniform sampler2D mask;
uniform vec4 look;
#if WINDOWS
in vec2 inWindow[WINDOWS];
uniform vec2 sharpness[WINDOWS];
#endif
out vec4 result;

void main() {
#if SPRITES
  // The detail goes by the less squeezed direction: the middle of a sliced sprite may be squeezed to
  // nothing, and must not blur into its neighbours in the atlas.
  vec2 texel = place * vec2(textureSize(picture, 0));
  vec2 across = dFdx(texel), up = dFdy(texel);
  float level = 0.5 * log2(max(1.0, min(dot(across, across), dot(up, up))));
  result = color * textureLod(picture, place, max(0.0, level - 0.4));  // rather too sharp than too soft
#else
  result = color * texture(picture, place);
#endif
#if MASK
  vec4 seen = texture(mask, shape);
  result *= seen.a * seen.r;
#endif
#if RECOLOURING
  result.rgb = mix(result.rgb, vec3(dot(result.rgb, vec3(0.3, 0.59, 0.11))), look.x);
  result.rgb = mix(result.rgb, vec3(0.7, 0.9, 1.0) * result.a, look.z * 0.6);
#endif
#if LETTERS
  if (fill != 0) result = fill == 2 ? color : color * textureLod(letters, place, 0.0).r;
#endif
#if WINDOWS
  for (int i = 0; i < WINDOWS; i++) {
    vec2 depth = (1.0 - abs(inWindow[i])) * sharpness[i];
    result *= clamp(min(depth.x, depth.y), 0.0, 1.0);
  }
#endif
}
)";

}  // namespace

std::unique_ptr<Program> MakeQuadProgram(const QuadFeatures& features) {
  const std::string head = Define("SPRITES", features.Sprites) + Define("LETTERS", features.Letters) +
                           Define("MASK", features.Mask) + Define("RECOLOURING", features.Recolouring) +
                           Define("WINDOWS", features.Windows);
  auto program = std::make_unique<Program>(head + kQuadVertexSource, head + kQuadPixelSource);
  program->Use();
  program->Set("picture", 0);
  program->Set("letters", 1);
  program->Set("mask", 2);
  return program;
}

}  // namespace Engine

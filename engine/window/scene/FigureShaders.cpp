#include "engine/window/scene/FigureShaders.h"

#include "engine/render/models/Mesh.h"

namespace Engine {
namespace {

// All that can be is worked out for the vertices, which are far fewer than the pixels.
constexpr const char* kFigureVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 texturePlace;
layout(location = 3) in vec4 ownColor;
layout(location = 4) in vec2 jointAndGlow;
uniform vec4 joints[3 * JOINTS];  // the rows of their matrices
uniform mat4 view;
uniform vec2 line;  // the width of the outline, where the view is 2 wide and high
uniform vec4 tint;
uniform vec4 look;  // greyscale, brightness, frozen, additive
uniform vec4 part;  // of the picture
uniform vec3 eye;
uniform vec3 sunWay;
uniform vec3 sunColor;
uniform vec3 ambient;
uniform int lampCount;
uniform vec4 lamps[4];
uniform vec3 lampColors[4];
uniform vec4 fogColor;
uniform vec4 fogPlane;
out vec4 color;
#if PICTURE
out vec2 place;
#endif
#if FOG
out vec2 fog;  // how deep in it, and how much it may hide
#endif

vec3 GetLight(vec3 world, vec3 n) {
  // Light from everywhere is brighter from above; the sun reaches around the edges a little.
  vec3 light = ambient * (0.8 + 0.2 * n.y) + sunColor * clamp((dot(n, -sunWay) + 0.35) / 1.35, 0.0, 1.0);
  // Level ground has no rim, however flat the eye looks over it.
  float rim = (1.0 - clamp(dot(n, normalize(eye - world)), 0.0, 1.0)) * min((1.0 - n.y) * 20.0, 1.0);
  light += rim * rim * rim * 0.35 * (ambient + sunColor * 0.4);
#if LAMPS
  for (int i = 0; i < lampCount; i++) {
    vec3 toLamp = lamps[i].xyz - world;
    float near = clamp(1.0 - length(toLamp) / lamps[i].w, 0.0, 1.0);
    light += lampColors[i] * near * near * clamp((dot(n, normalize(toLamp)) + 0.4) / 1.4, 0.0, 1.0);
  }
#endif
  return light;
}

void main() {
  int row = int(jointAndGlow.x) * 3;
  mat3x4 joint = mat3x4(joints[row], joints[row + 1], joints[row + 2]);
  vec3 world = vec4(position, 1.0) * joint;
  vec3 outward = vec4(normal, 0.0) * joint;
  float glow = jointAndGlow.y;
  gl_Position = view * vec4(world, 1.0);
#if OUTLINE
  vec2 way = (view * vec4(outward, 0.0)).xy / line;
  gl_Position.xy += way * inversesqrt(dot(way, way) + 1e-12) * line * gl_Position.w;
  color = tint;
#else
  vec3 light = vec3(1);
#if LIGHT
  light = mix(GetLight(world, outward * inversesqrt(dot(outward, outward) + 1e-20)), light, glow);
#endif
  color = ownColor * tint;
  color.rgb *= light;
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), look.x) * look.y;
  color.rgb = mix(color.rgb, vec3(0.62, 0.86, 1.0) * (0.5 + 0.5 * light), look.z * 0.75);
  color = vec4(color.rgb * color.a, color.a * (1.0 - look.w));
#endif
#if PICTURE
  place = texturePlace * part.zw + part.xy;
#endif
#if FOG
  fog = vec2(dot(fogPlane, vec4(world, 1.0)), fogColor.a * (1.0 - glow));
#endif
}
)";

constexpr const char* kFigurePixelSource = R"(
in vec4 color;
#if PICTURE
in vec2 place;
uniform sampler2D picture;
#endif
#if FOG
in vec2 fog;
uniform vec4 fogColor;
#endif
out vec4 result;

void main() {
  result = color;
#if PICTURE
  result *= texture(picture, place);
#endif
#if FOG
  result.rgb = mix(result.rgb, fogColor.rgb * result.a, clamp(fog.x, 0.0, 1.0) * fog.y);
#endif
}
)";

}  // namespace

std::unique_ptr<Program> MakeFigureProgram(const FigureFeatures& features) {
  const std::string head = Define("JOINTS", kMostJoints) + Define("OUTLINE", features.Outline) +
                           Define("LIGHT", features.Light) + Define("LAMPS", features.Lamps) +
                           Define("PICTURE", features.Picture) + Define("FOG", features.Fog);
  return std::make_unique<Program>(head + kFigureVertexSource, head + kFigurePixelSource);
}

}  // namespace Engine

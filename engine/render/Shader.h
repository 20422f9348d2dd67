#pragma once

#include <boost/describe.hpp>
#include <string_view>

namespace Engine {

/// What the name of a shader stands for. `shaders.json` lists all that materials may name.
struct Shader {
  /// Without light, colours are shown as they are.
  bool Lit = true;
  /// What lies behind shows through.
  bool Transparent = false;
  /// Its light adds to what lies behind.
  bool Additive = false;
  /// Fades out from the middle of each face, as a shadow on the ground does.
  bool Stain = false;
  /// The figure has such a shadow on the ground below it.
  bool CastsShadow = false;
  bool Grey = false;
  /// Takes on "_colour" and loses it again, at "_Speed", from "_TimeShaderStarted" on.
  bool Pulses = false;
  /// The "_Overbright" at which colours are neither brighter nor darker.
  float RestingOverbright = 1;

  /// The usual one for an empty name, and for an unknown one, which is logged as an error.
  static Shader Find(std::string_view name);
};
BOOST_DESCRIBE_STRUCT(Shader, (),
                      (Lit, Transparent, Additive, Stain, CastsShadow, Grey, Pulses, RestingOverbright))

}  // namespace Engine

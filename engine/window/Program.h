#pragma once

#include <map>
#include <string>

#include "engine/core/math/Matrix.h"

namespace Engine {

/// A shader program on the graphics device.
class Program {
 public:
  /// Throws a `FormatError` with the driver's words when it doesn't compile.
  Program(const std::string& vertexSource, const std::string& pixelSource);
  ~Program();
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;

  void Use() const;
  // Of the program in use; unknown names are harmless.
  void Set(const char* name, int value);
  void Set(const char* name, float value);
  void Set(const char* name, const Matrix& value);
  /// Arrays of vectors with two to four parts, one behind the other.
  void Set(const char* name, int parts, const float* values, int count = 1);

 private:
  int Find(const char* name);

  unsigned _id;
  // Names are string literals: their addresses tell them apart, and one name at two places does no harm.
  std::map<const char*, int> _places;
};

/// A line for the head of a shader's source.
std::string Define(std::string_view name, std::size_t value);

}  // namespace Engine

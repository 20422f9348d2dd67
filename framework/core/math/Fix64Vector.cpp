/*
 * Writes a vector as text in the form "(x, y, z)"; the stream operator prints the same string that
 * `ToString` returns.
 */
#include "framework/core/math/Fix64Vector.h"

#include <ostream>

namespace KT::Utils {

std::string Fix64Vector::ToString() const {
  return '(' + x.ToString() + ", " + y.ToString() + ", " + z.ToString() + ')';
}

std::ostream& operator<<(std::ostream& out, const Fix64Vector& value) {
  return out << value.ToString();
}

}  // namespace KT::Utils

#pragma once

namespace Quarrow {

/// Something that lets go of what it holds on request, while it still lives.
/// Interfaces inherit it virtually, so that a class may implement several of them.
struct IDisposable {
  virtual ~IDisposable() = default;
  virtual void Dispose() = 0;
};

}  // namespace Quarrow

#pragma once

#include <memory>

#include "framework/attributes/AttrList.h"
#include "framework/core/io/SimpleReader.h"

namespace Quarrow::IO {

/// Reads the elements of a list one after the other, converting each. Throws behind the last.
class AttrReader final : public SimpleReader {
 public:
  explicit AttrReader(std::shared_ptr<Attributes::AttrList> list) : _attr(std::move(list)) {}

  bool ReadBoolean() override { return Next().ToBool(); }
  std::uint8_t ReadByte() override { return static_cast<std::uint8_t>(ReadInt32()); }
  double ReadDouble() override { return Next().ToDouble(); }
  std::int16_t ReadInt16() override { return static_cast<std::int16_t>(ReadInt32()); }
  std::int32_t ReadInt32() override { return Next().ToInt(); }
  std::int64_t ReadInt64() override { return Next().ToLong(); }
  float ReadSingle() override { return Next().ToFloat(); }
  std::string ReadString() override { return Next().ToString(); }
  std::uint16_t ReadUInt16() override { return static_cast<std::uint16_t>(ReadInt32()); }
  std::uint32_t ReadUInt32() override { return static_cast<std::uint32_t>(ReadInt32()); }
  std::uint64_t ReadUInt64() override { return static_cast<std::uint64_t>(ReadInt64()); }

 private:
  Attributes::PlainValue Next() { return Engine::At(_attr->GetChildren(), _position++).GetValue(); }

  std::shared_ptr<Attributes::AttrList> _attr;
  std::size_t _position = 0;
};

}  // namespace Quarrow::IO

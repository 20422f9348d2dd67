#pragma once

#include <memory>

#include "framework/attributes/AttrList.h"
#include "framework/core/io/SimpleWriter.h"

namespace Quarrow::IO {

/// Appends each value to a list, as the kind of node that holds it.
class AttrWriter final : public SimpleWriter {
 public:
  explicit AttrWriter(std::shared_ptr<Attributes::AttrList> list) : _attr(std::move(list)) {}

  using SimpleWriter::Write;
  void Write(bool value) override { _attr->AddValue(value); }
  void Write(std::uint16_t value) override { _attr->AddValue(value); }
  void Write(std::int16_t value) override { _attr->AddValue(value); }
  void Write(std::int8_t value) override { _attr->AddValue(value); }
  void Write(std::uint8_t value) override { _attr->AddValue(value); }
  void Write(char16_t value) override { _attr->AddValue(static_cast<std::int32_t>(value)); }
  void Write(std::int32_t value) override { _attr->AddValue(value); }
  void Write(std::string_view value) override { _attr->AddValue(value); }
  void Write(double value) override { _attr->AddValue(value); }
  void Write(float value) override { _attr->AddValue(value); }
  void Write(std::uint64_t value) override { _attr->AddValue(static_cast<std::int64_t>(value)); }
  void Write(std::int64_t value) override { _attr->AddValue(value); }
  void Write(std::uint32_t value) override { _attr->AddValue(value); }

 private:
  std::shared_ptr<Attributes::AttrList> _attr;
};

}  // namespace Quarrow::IO

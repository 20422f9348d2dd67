#pragma once

#include <variant>

#include "framework/core/io/SimpleReader.h"
#include "framework/core/io/SimpleWriter.h"

/// Objects that write themselves to an `IWriter`, in the streams by which the room service keeps objects
/// alike: sequences of typed values instead of bytes.
namespace Quarrow::IO {

using PhotonValue =
    std::variant<bool, std::int8_t, std::uint8_t, std::int16_t, std::uint16_t, char16_t, std::int32_t,
                 std::uint32_t, std::int64_t, std::uint64_t, float, double, std::string>;

/// Such a stream, which the room service would bring. It is open either for sending or for receiving.
class IPhotonStream {
 public:
  virtual ~IPhotonStream() = default;
  virtual void SendNext(PhotonValue value) = 0;
  /// Throws where no value is left.
  virtual PhotonValue ReceiveNext() = 0;
};

/// Takes one value of the stream for each that is read. Throws for a value of another type.
class PhotonStreamReader final : public SimpleReader {
 public:
  /// The stream stays the caller's.
  explicit PhotonStreamReader(IPhotonStream& stream) : _stream(stream) {}

  bool ReadBoolean() override { return ReceiveNext<bool>(); }
  std::uint8_t ReadByte() override { return ReceiveNext<std::uint8_t>(); }
  double ReadDouble() override { return ReceiveNext<double>(); }
  std::int16_t ReadInt16() override { return ReceiveNext<std::int16_t>(); }
  std::int32_t ReadInt32() override { return ReceiveNext<std::int32_t>(); }
  std::int64_t ReadInt64() override { return ReceiveNext<std::int64_t>(); }
  float ReadSingle() override { return ReceiveNext<float>(); }
  std::string ReadString() override { return ReceiveNext<std::string>(); }
  std::uint16_t ReadUInt16() override { return ReceiveNext<std::uint16_t>(); }
  std::uint32_t ReadUInt32() override { return ReceiveNext<std::uint32_t>(); }
  std::uint64_t ReadUInt64() override { return ReceiveNext<std::uint64_t>(); }

 private:
  template <class T>
  T ReceiveNext() {
    const PhotonValue value = _stream.ReceiveNext();
    if (const T* expected = std::get_if<T>(&value)) return *expected;
    throw Engine::FormatError("The stream has a value of another type");
  }

  IPhotonStream& _stream;
};

/// Adds one value to the stream for each that is written.
class PhotonStreamWriter final : public SimpleWriter {
 public:
  /// The stream stays the caller's.
  explicit PhotonStreamWriter(IPhotonStream& stream) : _stream(stream) {}

  using SimpleWriter::Write;
  void Write(bool value) override { _stream.SendNext(value); }
  void Write(std::uint16_t value) override { _stream.SendNext(value); }
  void Write(std::int16_t value) override { _stream.SendNext(value); }
  void Write(std::int8_t value) override { _stream.SendNext(value); }
  void Write(std::uint8_t value) override { _stream.SendNext(value); }
  void Write(char16_t value) override { _stream.SendNext(value); }
  void Write(std::int32_t value) override { _stream.SendNext(value); }
  void Write(std::string_view value) override { _stream.SendNext(std::string(value)); }
  void Write(double value) override { _stream.SendNext(value); }
  void Write(float value) override { _stream.SendNext(value); }
  void Write(std::uint64_t value) override { _stream.SendNext(value); }
  void Write(std::int64_t value) override { _stream.SendNext(value); }
  void Write(std::uint32_t value) override { _stream.SendNext(value); }

 private:
  IPhotonStream& _stream;
};

}  // namespace Quarrow::IO

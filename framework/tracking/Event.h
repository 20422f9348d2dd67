#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/attributes/Attr.h"
#include "framework/core/Error.h"

namespace Quarrow::ServerEvents {

/// An analytics event that waits for a batch.
struct Event {
  static constexpr int NoNum = -1;
  static constexpr int RetryForEver = -1;

  /// It happens now. Null data becomes an empty dictionary.
  explicit Event(std::string name, std::shared_ptr<Attributes::AttrDic> data = {},
                 Base::ErrorDelegate responseDelegate = {});

  bool CanRetry() const { return Retries != 0; }
  /// An attempt to send it begins.
  void OnStart() {
    if (Retries > 0) Retries--;
  }

  /// What travels to the backend.
  std::shared_ptr<Attributes::AttrDic> ToAttr() const;
  void FromAttr(const Attributes::Attr& data);

  Base::ErrorDelegate ResponseDelegate;
  std::string Name;
  /// By the server's clock.
  std::int64_t Timestamp;
  std::shared_ptr<Attributes::AttrDic> Data;
  /// Its place among the events of a session, by which the backend knows one that arrives twice.
  int Num = NoNum;
  int Retries = RetryForEver;
};

}  // namespace Quarrow::ServerEvents

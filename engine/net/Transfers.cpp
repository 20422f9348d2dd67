#include "engine/net/Transfers.h"

#include <utility>

namespace Engine {
namespace {

// The sources form a list of their own: a container could end before a source that a static object holds.
thread_local TransferSource* s_first = nullptr;

}  // namespace

TransferSource::TransferSource() : _next(std::exchange(s_first, this)) {}

TransferSource::~TransferSource() {
  TransferSource** link = &s_first;
  while (*link && *link != this) link = &(*link)->_next;
  if (*link) *link = _next;
}

bool Transfers::IsAnyUnderWay() {
  for (const TransferSource* source = s_first; source; source = source->_next) {
    if (source->IsUnderWay()) return true;
  }
  return false;
}

bool Transfers::Await(std::chrono::milliseconds patience, const std::function<void()>& meanwhile) {
  for (bool hasWaited = true; std::exchange(hasWaited, false);) {
    for (TransferSource* source = s_first; source; source = source->_next) {
      if (!source->IsUnderWay() || std::chrono::steady_clock::now() > source->_latestStart + patience)
        continue;
      if (meanwhile) meanwhile();
      source->AwaitProgress();
      hasWaited = true;
    }
  }
  return !IsAnyUnderWay();
}

}  // namespace Engine

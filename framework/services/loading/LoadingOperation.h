#pragma once

#include <string>

#include "engine/core/Callback.h"

namespace Quarrow::GameLoading {

/// One of the things that a loading screen does in turn.
class ILoadingOperation {
 public:
  virtual ~ILoadingOperation() = default;

  /// From 0 to 1. It has finished at exactly 1.
  virtual float GetProgress() const = 0;
  /// For engineers.
  virtual std::string GetMessage() const = 0;
  virtual bool HasExpectedDuration() const = 0;
  /// In seconds.
  virtual float GetExpectedDuration() const = 0;
  virtual void Start() = 0;
};

/// An operation whose owner reports how far it is.
class LoadingOperation final : public ILoadingOperation {
 public:
  using Action = Engine::Callback<void()>;

  explicit LoadingOperation(float duration, Action start = {})
      : _expectedDuration(duration), _start(std::move(start)) {}
  /// Of unknown duration.
  explicit LoadingOperation(Action start = {}) : LoadingOperation(-1, std::move(start)) {}

  float GetProgress() const override { return _progress; }
  void SetProgress(float progress) { _progress = progress; }
  std::string GetMessage() const override { return _message; }
  void SetMessage(std::string message) { _message = std::move(message); }
  bool HasExpectedDuration() const override { return _expectedDuration >= 0; }
  float GetExpectedDuration() const override { return _expectedDuration; }
  void SetExpectedDuration(float seconds) { _expectedDuration = seconds; }

  void Start() override { _start(); }
  /// An empty message leaves the present one.
  void Update(float progress, std::string message = {}) {
    _progress = progress;
    if (!message.empty()) _message = std::move(message);
  }
  void Finish(std::string message = {}) { Update(1, std::move(message)); }

 private:
  float _progress = 0;
  std::string _message;
  float _expectedDuration;
  Action _start;
};

}  // namespace Quarrow::GameLoading

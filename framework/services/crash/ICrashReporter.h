#pragma once

#include <exception>

#include "engine/core/Callback.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Crash {

/// Tells the backend of logged errors, of exceptions, and of the crashes of earlier runs.
class ICrashReporter : public virtual IDisposable {
 public:
  /// Crashes the program, to try the reporter out.
  virtual void ForceCrash() = 0;
  // Which lines of the log are reported.
  virtual bool IsErrorLogActive() const = 0;
  virtual void SetIsErrorLogActive(bool isActive) = 0;
  virtual bool IsExceptionLogActive() const = 0;
  virtual void SetIsExceptionLogActive(bool isActive) = 0;
  /// What `IsEnabled` was last, in this run or an earlier one.
  virtual bool WasEnabled() const = 0;
  virtual bool IsEnabled() const = 0;
  virtual void Enable() = 0;
  virtual void Disable() = 0;
  /// An exception is reported only once until this is called, which every scene load does.
  virtual void ClearUniqueExceptions() = 0;
  /// Sends the crashes that seem to keep the game from loading, and calls back when that is over.
  virtual void SendCrashesBeforeLogin(Engine::Callback<void()> callback = {}) = 0;
  virtual void ReportHandledException(const std::exception& exception) = 0;
};

/// Writes nothing and sends nothing.
class EmptyCrashReporter : public ICrashReporter, public Engine::Watched {
 public:
  void ForceCrash() override { throw Engine::NullReferenceError("A crash that was asked for"); }
  bool IsErrorLogActive() const override { return _errorLogActive; }
  void SetIsErrorLogActive(bool isActive) override { _errorLogActive = isActive; }
  bool IsExceptionLogActive() const override { return _exceptionLogActive; }
  void SetIsExceptionLogActive(bool isActive) override { _exceptionLogActive = isActive; }
  bool WasEnabled() const override { return _isEnabled; }
  bool IsEnabled() const override { return _isEnabled; }
  void Enable() override { _isEnabled = true; }
  void Disable() override { _isEnabled = false; }
  void ClearUniqueExceptions() override {}
  void SendCrashesBeforeLogin(Engine::Callback<void()> callback = {}) override { callback(); }
  void ReportHandledException(const std::exception&) override {}
  void Dispose() override { Disable(); }

 private:
  bool _errorLogActive = false;
  bool _exceptionLogActive = false;
  bool _isEnabled = false;
};

}  // namespace Quarrow::Crash

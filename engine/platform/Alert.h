#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/platform/Platform.h"

namespace Engine {

/// An alert that the device shows over the client, until somebody presses one of its buttons. The
/// `Dialog` shows it.
class Alert final : public PlatformObject {
 public:
  /// All that are open, the latest last.
  static std::vector<std::shared_ptr<Alert>> GetOpen();

  const std::string& GetTitle() const { return _title; }
  const std::string& GetMessage() const { return _message; }
  /// In the order in which they are shown.
  const std::vector<std::string>& GetButtons() const { return _buttons; }
  bool HasInput() const { return _input != nullptr; }
  std::string GetInput() const;
  void SetInput(const std::string& text);

  /// Closes the alert and tells whoever asked.
  void Press(std::size_t button);

  PlatformValue Call(std::string_view method, const PlatformArguments& arguments) override;

 private:
  struct Answer {
    std::shared_ptr<PlatformObject> Listener;
    int Which;
  };

  std::string _title;
  std::string _message;
  std::vector<std::string> _buttons;
  std::vector<Answer> _answers;
  std::shared_ptr<PlatformObject> _input;
};

}  // namespace Engine

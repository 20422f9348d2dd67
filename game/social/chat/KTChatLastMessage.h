#pragma once

#include <deque>

#include "engine/ui/text/Label.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "game/social/chat/ChatUtils.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Chat {

/// A line beside the chat's button, which tells the latest of the alliance without opening the chat.
class KTChatLastMessagePresenter final : public BaseViewPresenter {
 public:
  /// Shows the line at once; an empty one hides the bubble.
  void Init(const std::string& lastMessage);
  void Show(Callback<void()> endAnimationCallback = {}) override;
  /// Once the present line has faded out.
  void ShowNewMessage(const std::string& message);
  void LeaveAlliance();
  /// While the chat is open, its panel would leave a part of the line uncovered.
  void SetIsCovered(bool isCovered) { _line->SetIsActive(!isCovered); }

 private:
  void HideMessage();
  void ShowMessage();
  void OnUpdateMessage();

  Ref<SceneObject> _line;
  Ref<Widget> _containerNotification;
  Ref<Label> _labelText;

  std::string _currentMessage;
  /// The whole line that the label shows the beginning of.
  std::string _lastMessageToShow;
  /// Longer lines are cut. Counts in units of UTF-16.
  int _maxCharacters = 44;

  BOOST_DESCRIBE_CLASS(KTChatLastMessagePresenter, (BaseViewPresenter), (), (),
                       (_line, _containerNotification, _labelText))
};

/// Releases the lines that arrive one by one, so that each can be read. Each comes with the entry of which it
/// tells.
class KTChatLastMessageController final : public Watched, public Quarrow::Utils::IUpdateable {
 public:
  explicit KTChatLastMessageController(KTChatLastMessagePresenter& presenter) : _presenter(&presenter) {}

  /// The line in sight tells of a request that is filled or over.
  Event<> Settled;

  void Init(const std::string& lastMessage, ChatEntry entry);
  void AddNotification(std::string message, ChatEntry entry) {
    _queueMessage.push_back({std::move(message), std::move(entry)});
  }
  void LeaveAlliance();
  void SetIsCovered(bool isCovered);

  void RegisterRunner();
  void UnregisterRunner();
  void Update() override;

 private:
  struct Line {
    std::string Text;
    ChatEntry Entry;
  };

  /// Unless another line is about to take its place.
  void CheckSettled();

  Ref<KTChatLastMessagePresenter> _presenter;
  std::deque<Line> _queueMessage;
  /// Null while nothing is told.
  ChatEntry _shown;
};

}  // namespace KT::BuildMap::UI::Chat

namespace KT {
using BuildMap::UI::Chat::KTChatLastMessagePresenter;
}

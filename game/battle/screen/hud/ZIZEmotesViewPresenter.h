#pragma once

#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// Four pictures and eight phrases. The number travels between the players.
enum class EmoteType : int {
  EMOTE_CRY,
  EMOTE_LAUGH,
  EMOTE_THUMBSUP,
  EMOTE_ANGRY,
  TEXT_1,
  TEXT_2,
  TEXT_3,
  TEXT_4,
  TEXT_5,
  TEXT_6,
  TEXT_7,
  TEXT_8,
  COUNT
};
BOOST_DESCRIBE_ENUM(EmoteType, EMOTE_CRY, EMOTE_LAUGH, EMOTE_THUMBSUP, EMOTE_ANGRY, TEXT_1, TEXT_2, TEXT_3,
                    TEXT_4, TEXT_5, TEXT_6, TEXT_7, TEXT_8, COUNT)

/// One emote: a button of the panel, or a side's bubble.
class ZIZEmoteCardViewPresenter final : public BaseViewPresenter {
 public:
  /// A number that is no emote changes nothing.
  void SetEmote(int emoteIndex);
  void OnButtonTouch();

 private:
  void AwakeEngineMsg() override { SetEmote(static_cast<int>(_emoteType)); }

  EmoteType _emoteType = EmoteType::COUNT;
  Ref<Sprite> _emoteSprite;
  Ref<Label> _emoteLabel;

  BOOST_DESCRIBE_CLASS(ZIZEmoteCardViewPresenter, (BaseViewPresenter), (OnButtonTouch), (),
                       (_emoteType, _emoteSprite, _emoteLabel))
};

/// The panel of emotes, whose buttons are its child presenters, and the two bubbles, which stand elsewhere.
class ZIZEmotesViewPresenter final : public BaseViewPresenter {
 public:
  void Initialize();

  bool IsActive() const { return _isActive; }
  void ShowEmotesPanel(bool active);

  /// A bubble shows for two seconds, counted from its side's latest emote.
  void SetPlayerEmote(int emoteIndex) { ShowEmote(*_playerEmoteCard, emoteIndex); }
  void SetEnemyEmote(int emoteIndex) { ShowEmote(*_enemyEmoteCard, emoteIndex); }

 private:
  void ShowEmote(ZIZEmoteCardViewPresenter& bubble, int emoteIndex);

  Ref<SceneObject> _emotesPanel;
  Ref<ZIZEmoteCardViewPresenter> _playerEmoteCard;
  Ref<ZIZEmoteCardViewPresenter> _enemyEmoteCard;
  bool _isActive = false;

  BOOST_DESCRIBE_CLASS(ZIZEmotesViewPresenter, (BaseViewPresenter), (), (),
                       (_emotesPanel, _playerEmoteCard, _enemyEmoteCard))
};

}  // namespace KT::BuildMap::UI::ZIZ

#pragma once

#include "engine/scene/SceneObject.h"
#include "game/battle/screen/Forward.h"
#include "game/utils/EngineNames.h"

namespace Game::DeterministicBattle::Info {
struct PlayerInfo;
}

namespace KT::BuildMap::UI::ZIZ {

/// One side's plate and deck on the screen at the end of a battle. Delays are in seconds.
class PlayerPointsGroup final : public Component {
 public:
  using PlayerInfo = ::Game::DeterministicBattle::Info::PlayerInfo;

  void Fill(const PlayerInfo& player, const std::string& name, bool showsAlliance);
  /// How long a banner takes to pop in.
  float GetBannerTime() const;
  void PlayBanners(int dragonPoints, float delay, float step);
  void PlayEntry(float delay);
  float PlayName(float delay);
  void PlayWinner(float delay);
  /// The plate goes dark.
  void PlayLoser(float delay);
  /// Returns how long it takes to fade in.
  float ShowDeck(const PlayerInfo& player, float delay);

 private:
  Ref<AnimationPlayer> _groupAnimation;
  Ref<AnimationPlayer> _nameAnimation;
  Ref<AnimationPlayer> _winnerAnimation;
  Ref<AnimationPlayer> _glowAnimation;
  /// Each is on a sprite.
  std::vector<Ref<AnimationPlayer>> _banners;
  Ref<Sprite> _plate;
  Ref<Label> _playerName;
  Ref<Label> _allianceName;
  Ref<Picture> _allianceIcon;
  Ref<Widget> _deck;
  Ref<Engine::Grid> _gridDeck;
  Ref<Engine::Grid> _gridDefense;
  Ref<Label> _extraMana;

  BOOST_DESCRIBE_CLASS(PlayerPointsGroup, (), (), (),
                       (_groupAnimation, _nameAnimation, _winnerAnimation, _glowAnimation, _banners, _plate,
                        _playerName, _allianceName, _allianceIcon, _deck, _gridDeck, _gridDefense,
                        _extraMana))
};

}  // namespace KT::BuildMap::UI::ZIZ

#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT {

class UIFollowTarget;

/// A bubble with an icon, which hangs over something of the map and can be tapped. Its owner gives the
/// follower its target, and destroys the bubble.
class TooltipPanel : public Component {
 public:
  Callback<void()> OnTooltipClickedCallback;
  UIFollowTarget& GetFollowTarget() const;

  /// The offset is in the world.
  void Initialize(std::string spriteName, const Vector3& offset, int baseDepth, std::string background);
  /// With a thumbnail in place of the icon.
  void InitializeWithTexture(const std::string& texturePath, const Vector3& offset, int baseDepth);
  void SetBackground(std::string background);

  void OnTooltipClicked() { OnTooltipClickedCallback(); }

 private:
  void Place(Widget& icon, const Vector3& offset, int baseDepth);

  OptionalRef<Sprite> _sprite;
  Ref<Sprite> _background;
  OptionalRef<Picture> _texture;

  BOOST_DESCRIBE_CLASS(TooltipPanel, (), (OnTooltipClicked), (), (_sprite, _background, _texture))
};

/// The sign on the cloud over a locked island.
class TooltipCloudPanel final : public TooltipPanel {
 public:
  void InitializeCloudLeague(std::string leagueName, int trophies);

 private:
  Ref<Label> _leagueName;
  Ref<Label> _trophies;

  BOOST_DESCRIBE_CLASS(TooltipCloudPanel, (TooltipPanel), (), (), (_leagueName, _trophies))
};

/// A mark that flashes where the player has tapped: white, or red for an attack. No template uses it.
class PointClickPanel final : public Component {
 public:
  /// In pixels of the screen.
  void ShowPointClick(Vector2 pos, bool isAttack);

  void OnFrame() override;

 private:
  enum class State : int { NONE, HIDE, SHOW };

  Ref<Sprite> _targetSprite;
  /// Alpha in a second.
  float _speedUp = 1;
  float _speedDown = 1;
  float _maxAlpha = 1;
  float _alpha = 0;
  State _state = State::HIDE;

  BOOST_DESCRIBE_CLASS(PointClickPanel, (), (), (), (_targetSprite, _speedUp, _speedDown, _maxAlpha))
};

}  // namespace KT

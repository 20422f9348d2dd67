/*
 * Fills in the map's bubbles and flashes the mark of a tap. A bubble takes its icon as a sprite or
 * as a downloaded thumbnail, and both ways end in Place, which sets the follower's offset and the
 * drawing order. The tap mark is a small state machine: ShowPointClick places and colours it, and
 * OnFrame raises its alpha to a peak and lowers it again.
 */
#include "game/map/ui/TooltipPanel.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/root/GUIController.h"

namespace KT {

ENGINE_REGISTER([] {
  Engine::Register<TooltipPanel>("TooltipPanel");
  Engine::Register<TooltipCloudPanel>("TooltipCloudPanel");
  Engine::Register<PointClickPanel>("PointClickPanel");
});

UIFollowTarget& TooltipPanel::GetFollowTarget() const {
  return *Engine::Require(Get<UIFollowTarget>());
}

void TooltipPanel::Initialize(std::string spriteName, const Vector3& offset, int baseDepth,
                              std::string background) {
  _sprite->SetSprite(std::move(spriteName));
  SetBackground(std::move(background));
  Place(*_sprite, offset, baseDepth);
}

void TooltipPanel::InitializeWithTexture(const std::string& texturePath, const Vector3& offset,
                                         int baseDepth) {
  // Only the first thumbnail swaps the sprite for a picture of the same size; later calls reuse
  // the picture. Initialize needs the sprite, so it can't follow this call.
  if (!_texture) {
    _texture = _sprite->GetObject()->Add<Picture>();
    _texture->SetSize(_sprite->GetWidth(), _sprite->GetHeight());
    Engine::Destroy(_sprite);
  }
  AssetManager::GetInstance().DownloadThumbnail(_texture.Get(), texturePath);
  Place(*_texture, offset, baseDepth);
}

void TooltipPanel::SetBackground(std::string background) {
  _background->SetSprite(std::move(background));
}

void TooltipPanel::Place(Widget& icon, const Vector3& offset, int baseDepth) {
  GetFollowTarget().SetOffset(offset);
  _background->SetDepth(baseDepth);
  icon.SetDepth(baseDepth + 1);
}

void TooltipCloudPanel::InitializeCloudLeague(std::string leagueName, int trophies) {
  _leagueName->SetText(std::move(leagueName));
  _trophies->SetText(std::to_string(trophies));
}

void PointClickPanel::ShowPointClick(Vector2 pos, bool isAttack) {
  const Vector2 screen = Engine::Screen::GetSize();
  // Pixels become shares of the screen, 480 of 1920 being 0.25, and a point outside lands on the
  // edge.
  const Vector2 inView{std::clamp(pos.X / screen.X, 0.f, 1.f), std::clamp(pos.Y / screen.Y, 0.f, 1.f)};
  GetTransform().SetPosition(
      Engine::Require(ServiceLocator::GetGUIController()->GetCamera2D())->ViewToWorld(inView));
  // Alpha 0 hides the mark until OnFrame writes _alpha, which a tap during a flash carries on
  // from.
  _targetSprite->SetColor(isAttack ? Color{1, 0, 0, 0} : Color{1, 1, 1, 0});
  _state = State::SHOW;
}

void PointClickPanel::OnFrame() {
  if (_state == State::NONE) return;
  _alpha += GetFrameTime() * (_state == State::SHOW ? _speedUp : -_speedDown);
  if (_state == State::HIDE && _alpha <= 0) _state = State::NONE;
  // A _maxAlpha above 1 still turns at 1.
  if (_state == State::SHOW && _alpha >= std::min(_maxAlpha, 1.f)) _state = State::HIDE;
  _alpha = std::clamp(_alpha, 0.f, _maxAlpha);
  _targetSprite->SetAlpha(_alpha);
}

}  // namespace KT

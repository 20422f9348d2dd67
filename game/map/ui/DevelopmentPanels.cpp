// Panels for trying things out. Only templates name them.

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/resources/Assets.h"
#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScreenAnchor.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT {
namespace {

/// Fades between two pictures, and dims or brightens both together.
class TextureSwitcher final : public Component {
 public:
  /// Any name but that of the first picture shows the second.
  void EnableTexture(std::string textureName) {
    _currentTextureName = std::move(textureName);
    _isDimmed = false;
  }
  void DisableTextures() { _isDimmed = true; }

 private:
  void OnWake() override {
    // A name already set wins over the default. EnableTexture may come before this object wakes,
    // as when SceneSelectionPanel wakes first and calls it from its own OnWake.
    if (_currentTextureName.empty()) _currentTextureName = _defaultTextureName;
    _globalAlpha = _alphaValueForDisable;
  }

  void OnFrame() override {
    // A share of the way for this frame, capped at 1 so that a long frame lands on the target
    // instead of passing it.
    const float step = std::min(GetFrameTime() * _speed, 1.f);
    // The step is a share of what is left, so the change slows towards its end: from 0.15 to 1
    // with a step of 0.1 the first frame gives 0.235, the next 0.3115.
    _globalAlpha = Engine::Lerp(_globalAlpha, _isDimmed ? _alphaValueForDisable : _alphaValueForEnable, step);
    // Unlike the dimming, the crossfade runs at an even pace: what one picture gains the other
    // loses, within 0 and _maxAlpha. With a speed of 1 and a maximum of 1 it takes about one
    // second.
    const float towardsA = _currentTextureName == _textureAName ? step : -step;
    _alphaA = std::clamp(_alphaA + towardsA, 0.f, _maxAlpha);
    _alphaB = std::clamp(_alphaB - towardsA, 0.f, _maxAlpha);
    _textureA->SetColor(Color::White().WithAlpha(_alphaA * _globalAlpha));
    _textureB->SetColor(Color::White().WithAlpha(_alphaB * _globalAlpha));
  }

  Ref<Picture> _textureA;
  Ref<Picture> _textureB;
  std::string _textureAName;
  std::string _defaultTextureName;
  float _speed = 1;
  float _maxAlpha = 1;
  float _alphaValueForDisable = 0.15f;
  float _alphaValueForEnable = 1;

  std::string _currentTextureName;
  bool _isDimmed = false;
  float _alphaA = 0;
  float _alphaB = 0;
  float _globalAlpha = 0;

  BOOST_DESCRIBE_CLASS(TextureSwitcher, (), (EnableTexture, DisableTextures), (),
                       (_textureA, _textureB, _textureAName, _defaultTextureName, _speed, _maxAlpha,
                        _alphaValueForDisable, _alphaValueForEnable))
};

/// Three buttons that each load a scene, with a bar for the load. The first two show a picture while the
/// pointer is over them.
class SceneSelectionPanel final : public Component {
  void OnWake() override {
    // Must come before OnHoverA, which passes the first preview to the switcher.
    _textureSwitcher = GetObject()->FindBelow<TextureSwitcher>();
    OnHoverA();
    _progressBarObject->SetIsActive(false);
  }

  void OnClickA() { Choose(_sceneA); }
  void OnClickB() { Choose(_sceneB); }
  void OnClickC() { Choose(_sceneC); }
  void OnHoverA() { Preview(_textureA); }
  void OnHoverB() { Preview(_textureB); }
  void OnMouseOut() {
    if (_textureSwitcher) _textureSwitcher->DisableTextures();
  }

  void Preview(const std::string& texture) {
    if (_textureSwitcher) _textureSwitcher->EnableTexture(texture);
  }
  // Only notes the scene and shows the bar; the load itself starts in the next OnFrame. A second
  // click before then replaces the first.
  void Choose(const std::string& scene) {
    _progressBarObject->SetIsActive(true);
    _nextSceneName = scene;
  }

  void OnFrame() override {
    if (!_nextSceneName.empty()) {
      Engine::Assets::Get().UnloadUnused();
      // The exchange empties the name, so one click starts one load and later frames only report
      // on it.
      _load = Engine::World::Get().GetScenes().LoadAsync(std::exchange(_nextSceneName, {}));
    }
    if (!_load) return;
    // Progress is a share from 0 to 1, rounded to whole percents: 0.456 shows as 46%.
    _percentLabel->SetText(std::to_string(std::lrint(_load->GetProgress() * 100)) + "%");
    _progressBar->SetValue(_load->GetProgress());
  }

  std::string _sceneA;
  std::string _sceneB;
  std::string _sceneC;
  std::string _textureA;
  std::string _textureB;
  Ref<Label> _percentLabel;
  Ref<Engine::ProgressBar> _progressBar;
  Ref<SceneObject> _progressBarObject;

  Ref<TextureSwitcher> _textureSwitcher;
  std::string _nextSceneName;
  std::shared_ptr<Engine::SceneLoad> _load;

  BOOST_DESCRIBE_CLASS(SceneSelectionPanel, (), (), (),
                       (_sceneA, _sceneB, _sceneC, _textureA, _textureB, _percentLabel, _progressBar,
                        _progressBarObject, OnClickA, OnClickB, OnClickC, OnHoverA, OnHoverB, OnMouseOut))
};

/// Takes the clicks of a HUD that is only there to be looked at.
class HUDMapPanel final : public Component {
  void onOpenShopClicked() {}
  void onOpenShieldShopClicked() {}
  void onOpenWorkersShopClicked() {}
  void onFoodClicked() {}
  void onGoldClicked() {}
  void onOpenScoreClicked() {}
  void onOpenConfigurationClicked() {}

  BOOST_DESCRIBE_CLASS(HUDMapPanel, (), (), (),
                       (onOpenShopClicked, onOpenShieldShopClicked, onOpenWorkersShopClicked, onFoodClicked,
                        onGoldClicked, onOpenScoreClicked, onOpenConfigurationClicked))
};

/// A row of three toggles that choose the unit to place on the map. One that has been used leaves the row.
class UnitBuilderPanel final : public Component {
 public:
  void Initialize(int dragonUnitsNumber, int mageUnitsNumber, int soldierUnitsNumber) {
    _dragon.Count->SetText("x" + std::to_string(dragonUnitsNumber));
    _mage.Count->SetText("x" + std::to_string(mageUnitsNumber));
    _soldier.Count->SetText("x" + std::to_string(soldierUnitsNumber));
  }

  // Retires the chosen toggle once its unit is placed. Without a choice it does nothing, so a
  // second call in a row doesn't shrink the count again.
  void OnCreatedUnit() {
    if (!_current) return;
    std::exchange(_current, nullptr)->Button->GetObject()->SetIsActive(false);
    // The button is already hidden here, and the count drops before Recolocate reads it: three
    // toggles have an offset of -0.15, two have -0.1.
    Engine::Require(Get<Engine::Grid>())->Reposition();
    _numberElements--;
    Recolocate();
  }

 private:
  struct Choice {
    Ref<Engine::Toggle> Button;
    Ref<Sprite> SelectedSprite;
    Ref<Label> Count;

    BOOST_DESCRIBE_CLASS(Choice, (), (Button, SelectedSprite, Count), (), ())
  };

  void OnWake() override {
    // Counts the direct children, so anything else put under this object would shift the row too.
    // Recolocate needs the count first.
    _numberElements = GetObject()->GetChildCount();
    Recolocate();
    // Starting counts; a later Initialize overwrites them, while one made before waking is lost.
    Initialize(1, 20, 20);
  }

  /// Keeps the row in the middle.
  void Recolocate() {
    Engine::ScreenAnchor& anchor = *Engine::Require(Get<Engine::ScreenAnchor>());
    anchor.SetIsEnabled(true);
    anchor.SetRelativeOffset({static_cast<float>(_numberElements) * -0.05f, anchor.GetRelativeOffset().Y});
  }

  void OnDragonChange() { OnChange(_dragon); }
  void OnMageChange() { OnChange(_mage); }
  void OnSoldierChange() { OnChange(_soldier); }

  void OnChange(Choice& choice) {
    if (_current && _current != &choice) {
      // Clears _current before switching the old toggle off. Should SetIsOn report back through
      // OnChange, the nested call finds no current choice and leaves the others alone; the
      // assignment below then puts the new choice in place.
      const Choice& previous = *std::exchange(_current, nullptr);
      previous.Button->SetIsOn(false);
      previous.SelectedSprite->GetObject()->SetIsActive(false);
    }
    _current = &choice;
    choice.SelectedSprite->GetObject()->SetIsActive(choice.Button->IsOn());
    if (const auto map = ServiceLocator::GetBuildMapController(); map && !choice.Button->IsOn())
      map->GetMapTouchController().UnselectWaitToCreateUnit();
  }

  Choice _dragon;
  Choice _mage;
  Choice _soldier;
  // Null or one of the three choices above, which live as long as the panel. It stays set when the
  // toggle is merely switched off.
  Choice* _current = nullptr;
  int _numberElements = 0;

  BOOST_DESCRIBE_CLASS(UnitBuilderPanel, (), (OnCreatedUnit), (),
                       (_dragon, _mage, _soldier, OnDragonChange, OnMageChange, OnSoldierChange))
};

ENGINE_REGISTER([] {
  Engine::Register<TextureSwitcher>("TextureSwitcher");
  Engine::Register<SceneSelectionPanel>("SceneSelectionPanel");
  Engine::Register<HUDMapPanel>("HUDMapPanel");
  Engine::Register<UnitBuilderPanel>("KT.BuildMap.UI.UnitBuilderPanel");
});

}  // namespace
}  // namespace KT

// Small components that only templates name.

#include "engine/render/Screen.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/text/Localize.h"
#include "engine/ui/text/SceneText.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/core/scene/TransformExtension.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/DestroyTimer.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/helpers/UIInputExtension.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

/// Moves its object towards the camera: by `forceZ`, or else by the depth of its panel and at least 300.
class UIWidgetChangeDepth final : public Component {
  void OnStart() override { Run(Move()); }

  Routine Move() {
    do {
      co_yield EndOfFrame{};
    } while (_forceZ <= 0 && !GetObject()->FindAbove<Panel>());
    const float z = _forceZ > 0
                        ? _forceZ
                        : static_cast<float>(std::max(300, GetObject()->FindAbove<Panel>()->GetDepth()));
    Quarrow::Base::SetLocalPositionZ(GetTransform(), -z);
  }

  float _forceZ = 0;

  BOOST_DESCRIBE_CLASS(UIWidgetChangeDepth, (), (), (), (_forceZ))
};

/// A panel cuts no models: one on this object shrinks where the widget above it leaves the panel.
class ShrinkAtEdge final : public Component {
  void OnWake() override { _scale = GetTransform().GetLocalScale(); }
  void OnLateFrame() override {
    const auto* widget = GetObject()->GetParent()->FindAbove<Widget>();
    const Panel* panel = widget ? widget->GetPanel() : nullptr;
    GetTransform().SetLocalScale(panel ? _scale * panel->GetVisibleShare(*widget) : _scale);
  }

  Vector3 _scale;

  BOOST_DESCRIBE_CLASS(ShrinkAtEdge, (), (), (), ())
};

/// Does something by how much higher the screen is than 16:9 shows it: 1.33 times on a tablet.
class HighScreenScript : public Component {
  void OnEnable() override {
    // Once, however often it is enabled.
    Engine::Screen::Resized().Remove({this, &HighScreenScript::Adapt});
    Engine::Screen::Resized().Add({this, &HighScreenScript::Adapt});
    Adapt();
  }
  void Adapt() { Adapt(std::clamp(Engine::UIRoot::GetScreenSize().Y / 720, 1.f, 4 / 3.f)); }
  virtual void Adapt(float height) = 0;
};

/// Enlarges its object.
class GrowOnHighScreen final : public HighScreenScript {
  void Adapt(float height) override { GetTransform().SetLocalScale({height, height, 1}); }

  BOOST_DESCRIBE_CLASS(GrowOnHighScreen, (), (), (), ())
};

/// Moves its object away from the middle of what it lies in, unless that holds it by an edge, and the lines
/// of its grid away from each other.
class SpreadOnHighScreen final : public HighScreenScript {
  void OnWake() override {
    _place = GetTransform().GetLocalPosition();
    if (const auto* grid = Get<Engine::Grid>()) _cellHeight = grid->GetCellHeight();
  }
  void Adapt(float height) override {
    if (!_isHeld) GetTransform().SetLocalPosition({_place.X, _place.Y * height, _place.Z});
    if (auto* grid = Get<Engine::Grid>()) {
      grid->SetCell(grid->GetCellWidth(), _cellHeight * height);
      grid->Reposition();
    }
  }

  bool _isHeld = false;
  Vector3 _place;
  float _cellHeight = 0;

  BOOST_DESCRIBE_CLASS(SpreadOnHighScreen, (), (), (), (_isHeld))
};

/// Gives its label another font size in the languages that the configuration lists as not Latin.
class UnsupportedCharFontSizeChanger final : public Component {
  void OnStart() override {
    if (ServiceLocator::GetGameData()) Resize();
    // The configuration may be there and still be empty.
    if (_forceUpdate)
      Listen<Events::EndParsingEvent>({this, &UnsupportedCharFontSizeChanger::OnGlobalsParsed});
  }

  void OnGlobalsParsed(const Events::EndParsingEvent& e) {
    if (e.Element != Events::ParsingEvent::ParsedElement::UserData) return;
    StopListening<Events::EndParsingEvent>({this, &UnsupportedCharFontSizeChanger::OnGlobalsParsed});
    Resize();
  }

  void Resize() {
    const std::vector<std::string>& languages = Engine::TextTable::GetLanguages();
    const auto others = ServiceLocator::GetGameData()->GetGlobals().GetStringList("NonLatinLanguages");
    if (!languages.empty() && std::ranges::count(others, languages.front()) > 0)
      Engine::Require(Get<Label>())->SetFontSize(_unsuportedCharFontSize);
  }

  int _unsuportedCharFontSize = 30;
  bool _forceUpdate = true;

  BOOST_DESCRIBE_CLASS(UnsupportedCharFontSizeChanger, (), (), (), (_unsuportedCharFontSize, _forceUpdate))
};

class UIPanelHideOnStart final : public Component {
  void OnStart() override {
    if (Panel* panel = Get<Panel>()) panel->SetAlpha(0);
  }
};

/// Greys the sprites on and below its object, and tints its own.
class SetGrayShader final : public Component {
  void OnWake() override {
    ServiceLocator::GetGUIController()->ChangeAtlas(*GetObject(), true);
    if (Sprite* sprite = Get<Sprite>()) sprite->SetColor(_tintColor);
  }

  Color _tintColor;

  BOOST_DESCRIBE_CLASS(SetGrayShader, (), (), (), (_tintColor))
};

/// Pulses by `minAmp` around a scale of 1 and `maxAmp`. No template uses it.
class ScaleButton final : public Component {
  void OnFrame() override {
    GetTransform().SetLocalScale(Vector3::One() * (1 + _maxAmp + _minAmp * std::sin(GetGameTime() * _speed)));
  }

  float _maxAmp = 0;
  float _minAmp = 0;
  float _speed = 0;

  BOOST_DESCRIBE_CLASS(ScaleButton, (), (), (), (_maxAmp, _minAmp, _speed))
};

/// Draws a line around the scene text on its object, with eight copies behind it. They fade faster than it.
class TextMeshOutline final : public Component {
  void OnEnable() override {
    const auto& text = *Engine::Require(Get<Engine::SceneText>());
    for (std::size_t i = 0; i < _copies.size(); i++) {
      _copies[i] = Engine::Create("outline_" + std::to_string(i), GetObject())->Add<Engine::SceneText>();
      _copies[i]->SetStyle(text.GetStyle());
      _copies[i]->SetMaterials(text.GetSharedMaterials());
      _copies[i]->SetShadows(false, false);
      _copies[i]->SetOrder(text.GetOrder());
    }
  }

  void OnDisable() override {
    for (const Ref<Engine::SceneText>& copy : _copies) {
      if (copy) Engine::Destroy(copy->GetObject());
    }
  }

  void OnLateFrame() override {
    constexpr Vector2 kDirections[] = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
    const auto& text = *Get<Engine::SceneText>();
    Engine::SceneText::Style style = text.GetStyle();
    style.Color = _outlineColor.WithAlpha(style.Color.A * style.Color.A);
    for (std::size_t i = 0; i < _copies.size(); i++) {
      if (_copies[i]->GetText() != text.GetText()) _copies[i]->SetText(text.GetText());
      if (_copies[i]->GetStyle().Color != style.Color) _copies[i]->SetStyle(style);
      _copies[i]->GetTransform().SetLocalPosition({kDirections[i] * _outlineOffset, _outlineZ});
    }
  }

  Color _outlineColor = Color::Black();
  float _outlineOffset = 0.01f;
  float _outlineZ = 0.01f;
  std::array<Ref<Engine::SceneText>, 8> _copies;

  BOOST_DESCRIBE_CLASS(TextMeshOutline, (), (), (), (_outlineColor, _outlineOffset, _outlineZ))
};

/// Writes its label's text letter by letter, over and over: the dots after "Loading". No template uses it.
class RotateText final : public Component {
  void OnStart() override {
    if (const Label* label = Get<Label>()) Run(DoRotate(label->GetText()));
  }

  Routine DoRotate(std::string text) {
    std::vector<std::size_t> ends;  // of the characters, in bytes
    for (std::size_t end = 1; end <= text.size(); end++) {
      if ((text[end] & 0xC0) != 0x80) ends.push_back(end);
    }
    for (std::size_t i = 1; ends.size() >= 2; i++) {
      Get<Label>()->SetText(text.substr(0, ends[i % ends.size()]));
      co_yield Seconds{0.3};
    }
  }
};

ENGINE_REGISTER([] {
  Engine::Register<UIWidgetChangeDepth>("KT.Common.UI.UIWidgetChangeDepth");
  Engine::Register<ShrinkAtEdge>("KT.ShrinkAtEdge");
  Engine::Register<GrowOnHighScreen>("KT.GrowOnHighScreen");
  Engine::Register<SpreadOnHighScreen>("KT.SpreadOnHighScreen");
  Engine::Register<UnsupportedCharFontSizeChanger>("KT.UnsupportedCharFontSizeChanger");
  Engine::Register<UIPanelHideOnStart>("KT.UIPanelHideOnStart");
  Engine::Register<SetGrayShader>("Game.Common.UI.SetGrayShader");
  Engine::Register<ScaleButton>("KT.ScaleButton");
  Engine::Register<TextMeshOutline>("KT.TextMeshOutline");
  Engine::Register<RotateText>("KT.RotateText");
  Engine::Register<DestroyTimer>("KT.DestroyTimer");
  Engine::Register<UIInputExtension>("KT.UIInputExtension");
});

}  // namespace
}  // namespace KT

#pragma once

#include "engine/ui/text/Label.h"
#include "game/ui/cards/CardNames.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// The collection's tabs for dragons, spells and towers, and the button of each that leads to the deck.
class SortVuzazozuzarController final : public Component {
 public:
  /// With `Deck` for the dragons.
  Event<ShowType> TabPressed;

  /// Without a sound or an event. What is no category leaves the tabs as they are.
  void ChangeButtonTo(ShowType category);
  void OnDragonsPressed() { Press(ShowType::Deck); }
  void OnSpellsPressed() { Press(ShowType::Spells); }
  void OnDefensesPressed() { Press(ShowType::Defenses); }

 private:
  void Press(ShowType category);

  // For dragons, spells and towers: what covers a tab that isn't chosen, and the way to the deck.
  std::vector<Ref<SceneObject>> _disabledButtons;
  std::vector<Ref<SceneObject>> _equipButtons;

  BOOST_DESCRIBE_CLASS(SortVuzazozuzarController, (), (OnDragonsPressed, OnSpellsPressed, OnDefensesPressed),
                       (), (_disabledButtons, _equipButtons))
};

/// A tab that is wider and brighter while it is chosen. No template uses it.
class VuzazozuzarTabController final : public Component {
 public:
  void SetPressed(bool aValue);
  void OnTabPressed() { SetPressed(true); }

 private:
  Ref<Widget> _buttonWidget;
  Ref<SceneObject> _topBlackSprite;

  BOOST_DESCRIBE_CLASS(VuzazozuzarTabController, (), (OnTabPressed), (), (_buttonWidget, _topBlackSprite))
};

/// A line that names a part of a list. No template uses it.
class VuzazozuzarCollectionCategoryHeader final : public Component {
 public:
  const std::string& GetHeaderText() const { return _headerLabel->GetText(); }
  void SetHeaderText(std::string text) { _headerLabel->SetText(std::move(text)); }
  int GetHeight() const { return Engine::Require(Get<Widget>())->GetHeight(); }

 private:
  Ref<Label> _headerLabel;

  BOOST_DESCRIBE_CLASS(VuzazozuzarCollectionCategoryHeader, (), (), (), (_headerLabel))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

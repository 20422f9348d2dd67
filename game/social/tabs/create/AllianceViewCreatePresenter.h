#pragma once

#include "engine/ui/controls/TextInput.h"
#include "game/social/screen/AllianceViewContentPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The form of an alliance. The texts are what its fields hold; the rest is set by the controller.
class AllianceViewCreatePresenter final : public AllianceViewContentPresenter {
 public:
  /// With 1 or -1, for the next value or the one before.
  Event<int> EventArrowType;
  Event<int> EventArrowMinTrophies;
  Event<> EventOpenPopupLocation;
  Event<> EventOpenPopupBadge;
  Event<> EventCreateAlliance;
  Event<> EventEditAlliance;

  /// A player with an alliance changes that one, whose name stays.
  void Init(const AlliancePtr& alliance) override;

  std::string GetName() const { return Trim(*_nameInput); }
  std::string GetDescription() const { return Trim(*_descriptionInput); }
  std::string GetMessage() const { return Trim(*_messageInput); }

  /// The badge, type, trophies and country of the alliance.
  void ShowChoices(const KTAlliance& alliance);
  void ShowPrice(int gold) { _amountCoins->SetText(std::to_string(gold)); }

 private:
  static std::string Trim(const Engine::TextInput& input);
  void OnPressLeftArrowType() { EventArrowType(-1); }
  void OnPressRightArrowType() { EventArrowType(1); }
  void OnPressLeftArrowMinTrophies() { EventArrowMinTrophies(-1); }
  void OnPressRightArrowMinTrophies() { EventArrowMinTrophies(1); }
  void OnPressEventPopupLocation() { EventOpenPopupLocation(); }
  void OnPressEventPopupBadge() { EventOpenPopupBadge(); }
  void OnPressEventCreateAlliance() { EventCreateAlliance(); }
  void OnPressEventEditAlliance() { EventEditAlliance(); }

  Ref<Engine::TextInput> _nameInput, _descriptionInput, _messageInput;
  Ref<Label> _nameAlliance;
  Ref<Picture> _badge, _flag;
  Ref<Label> _typeAlliance, _requiredTrophies, _location, _amountCoins;
  Ref<SceneObject> _buttonEdit, _buttonCreate;

  BOOST_DESCRIBE_CLASS(AllianceViewCreatePresenter, (AllianceViewContentPresenter), (), (),
                       (_nameInput, _descriptionInput, _messageInput, _nameAlliance, _badge, _flag,
                        _typeAlliance, _requiredTrophies, _location, _amountCoins, _buttonEdit, _buttonCreate,
                        OnPressLeftArrowType, OnPressRightArrowType, OnPressLeftArrowMinTrophies,
                        OnPressRightArrowMinTrophies, OnPressEventPopupLocation, OnPressEventPopupBadge,
                        OnPressEventCreateAlliance, OnPressEventEditAlliance))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceViewCreatePresenter;
}

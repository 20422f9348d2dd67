#pragma once

#include "engine/ui/text/Label.h"
#include "game/social/popups/AlliancePopupController.h"
#include "game/ui/lists/UIWrapGrid.h"

namespace KT::Common::UI::Popups::Presenters {

/// A country of the list.
class AllianceCellNationalityPresenter final : public Component {
 public:
  Event<const std::string&> EventClickNationality;

  /// An empty code stands for all countries.
  void SetNationalityName(std::string countryCode);

 private:
  void OnClickedNationality() { EventClickNationality(_countryCode); }

  Ref<Label> _nameNationality;
  Ref<Picture> _flag;
  std::string _countryCode;

  BOOST_DESCRIBE_CLASS(AllianceCellNationalityPresenter, (), (), (),
                       (_nameNationality, _flag, OnClickedNationality))
};

class PopupNationalityPresenter final : public PopupViewPresenter {
 public:
  Event<const std::string&> NationalityPressed;

  /// Shows the countries of these codes.
  void Init(std::vector<std::string> nationalities);

 private:
  void OnInitializeItem(SceneObject& cell, int index);

  Ref<UIWrapGrid> _grid;
  Ref<SceneObject> _cellNationality;
  std::vector<std::string> _nationalities;

  BOOST_DESCRIBE_CLASS(PopupNationalityPresenter, (PopupViewPresenter), (), (), (_grid, _cellNationality))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// Lets the player choose a country.
class PopupNationalityController final : public AlliancePopupController {
 public:
  using CallbackSetNationality = Callback<void(const std::string& countryCode)>;

  /// A filter can also be set to all countries, whose code is empty. Called once the popup closes.
  PopupNationalityController(CallbackSetNationality callbackSetNationality, bool isFilter);

 private:
  void InitViewData() override;
  void OnClickNationality(const std::string& countryCode);

  CallbackSetNationality _callbackSetNationality;
  bool _isFilter;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupNationalityController;
}

#pragma once

#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "game/ui/helpers/UIInputExtension.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The panel of the search's tab: the field for a name and the buttons.
class AllianceSearchPresenter final : public BaseViewPresenter {
 public:
  Event<> EventSearchAlliance;
  Event<> EventSummitInputText;
  Event<> EventOpenFilters;

  UIInputExtension& GetTextInput() const { return *_textInput; }
  /// What the list shows; nothing hides the line.
  void ShowLabel(std::string text);
  /// Off while the filters are open, which have a button of their own.
  void EnableSearchButton(bool isEnabled);

 private:
  void OnSearchAlliance() { EventSearchAlliance(); }
  void OnSubmitInputText() { EventSummitInputText(); }
  void OpenFilters() { EventOpenFilters(); }

  Ref<UIInputExtension> _textInput;
  Ref<Label> _labelSearch;
  Ref<Button> _searchButton;

  BOOST_DESCRIBE_CLASS(AllianceSearchPresenter, (BaseViewPresenter), (), (),
                       (_textInput, _labelSearch, _searchButton, OnSearchAlliance, OnSubmitInputText,
                        OpenFilters))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceSearchPresenter;
}

#pragma once

#include "engine/ui/text/Label.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::QuestionDialog::Presenters {

class QuestionDialogViewPresenter : public BaseViewPresenter {
 public:
  Event<> OkButtonClicked;
  Event<> CancelButtonClicked;
  void OnOkButtonClicked() { OkButtonClicked(); }
  void OnCancelButtonClicked() { CancelButtonClicked(); }

  void SetTitle(std::string text) { _titleLabel->SetText(std::move(text)); }
  void SetDescription(std::string text) { _descriptionLabel->SetText(std::move(text)); }
  const std::string& GetOkText() const { return _okButtonLabel->GetText(); }
  void SetOkText(std::string text) { _okButtonLabel->SetText(std::move(text)); }
  const std::string& GetCancelText() const { return _cancelButtonLabel->GetText(); }
  void SetCancelText(std::string text) { _cancelButtonLabel->SetText(std::move(text)); }

 private:
  Ref<Label> _titleLabel;
  Ref<Label> _descriptionLabel;
  Ref<Label> _okButtonLabel;
  Ref<Label> _cancelButtonLabel;

  BOOST_DESCRIBE_CLASS(QuestionDialogViewPresenter, (BaseViewPresenter),
                       (OnOkButtonClicked, OnCancelButtonClicked), (),
                       (_titleLabel, _descriptionLabel, _okButtonLabel, _cancelButtonLabel))
};

}  // namespace KT::BuildMap::UI::QuestionDialog::Presenters

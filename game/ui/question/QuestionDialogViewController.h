#pragma once

#include <memory>

#include "game/ui/question/QuestionDialogViewPresenter.h"
#include "game/ui/views/BackAction.h"

namespace KT::BuildMap::UI::QuestionDialog::Controllers {

/// A question with two buttons. Either runs its action and closes the dialog, and the back key cancels.
///
///     Make<QuestionDialogViewController>()->Init(title, text).OnOkButtonClicked({this,
///     &Hall::Leave}).ShowView();
///
/// Always made with `Make`: its view keeps it alive. It never enters the stack of visible views.
class QuestionDialogViewController : public Watched,
                                     public std::enable_shared_from_this<QuestionDialogViewController> {
 public:
  /// With the name of another template in "BuildMap/GUI/".
  explicit QuestionDialogViewController(const std::string& loadCustom = {});

  /// Makes the view, hidden, in place of an earlier one. Without a description the template's stays.
  QuestionDialogViewController& Init(std::string title, std::string description);
  QuestionDialogViewController& Init(std::string title, std::string description, std::string okButtonText,
                                     std::string cancelButtonText);
  QuestionDialogViewController& OnOkButtonClicked(Callback<void()> okCallback);
  QuestionDialogViewController& OnCancelButtonClicked(Callback<void()> cancelCallback);
  QuestionDialogViewController& SetBaseViewDepth(int depth);
  void PutToTopDepth();

  void ShowView();
  /// Harmless at any time.
  void HideView();

  Presenters::QuestionDialogViewPresenter* GetQuestionDialogPresenter() const { return _presenter.Get(); }

 protected:
  virtual void InstantiateView();
  virtual void RegisterEvents();

 private:
  void Answer(Callback<void()> action);

  std::string _templatePath;
  Ref<Presenters::QuestionDialogViewPresenter> _presenter;
  Callback<void()> _okCallback;
  Callback<void()> _cancelCallback;
  BackAction _backAction;
};

}  // namespace KT::BuildMap::UI::QuestionDialog::Controllers

namespace KT {
using BuildMap::UI::QuestionDialog::Controllers::QuestionDialogViewController;
}

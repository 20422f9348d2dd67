#pragma once

#include "game/ui/question/QuestionDialogViewController.h"

namespace KT::BuildMap::UI::QuestionDialog::Controllers {

/// The question before a training battle, with a check box for cards at their tournament levels. The
/// configuration may leave the box out, which also takes the player's earlier choice back.
class TestDeckDialogViewController final : public QuestionDialogViewController {
 public:
  TestDeckDialogViewController() : QuestionDialogViewController("KTtestDeckDialogView") {}

  TestDeckDialogViewController& Init(std::string title, std::string description, bool startEnabled);
  TestDeckDialogViewController& Init(std::string title, std::string description, bool startEnabled,
                                     std::string okButtonText, std::string cancelButtonText);
  TestDeckDialogViewController& OnTournamentCardsToggleCallback(Callback<void(bool)> toggleCallback);

 private:
  void SetUpCheckBox(bool isOn);

  Callback<void(bool)> _toggleCallback;
};

}  // namespace KT::BuildMap::UI::QuestionDialog::Controllers

namespace KT {
using BuildMap::UI::QuestionDialog::Controllers::TestDeckDialogViewController;
}

#include "game/ui/question/TestDeckDialogViewController.h"

#include "engine/ui/controls/Toggle.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::QuestionDialog::Controllers {
namespace {

bool OffersTournamentLevels() {
  return ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals.GetBool("ShowTournamentsLevel", true);
}

class TestDeckDialogViewPresenter final : public Presenters::QuestionDialogViewPresenter {
 public:
  Engine::Toggle& GetTournamentCardsCheck() const { return *_tournamentCardsCheck; }

 private:
  void AwakeEngineMsg() override { _tournamentGrp->SetIsActive(OffersTournamentLevels()); }

  void OnInfoButtonClicked() {
    ShowTooltipTournamentLevelCards request;
    request.ParentTransform = _infoButton;
    Raise(request);
  }

  Ref<Engine::Toggle> _tournamentCardsCheck;
  Ref<SceneObject> _infoButton;
  Ref<SceneObject> _tournamentGrp;

  BOOST_DESCRIBE_CLASS(TestDeckDialogViewPresenter, (QuestionDialogViewPresenter), (), (),
                       (OnInfoButtonClicked, _tournamentCardsCheck, _infoButton, _tournamentGrp))
};

ENGINE_REGISTER([] {
  Engine::Register<TestDeckDialogViewPresenter>(
      "KT.BuildMap.UI.QuestionDialog.Presenters.TestDeckDialogViewPresenter");
});

}  // namespace

TestDeckDialogViewController& TestDeckDialogViewController::Init(std::string title, std::string description,
                                                                 bool startEnabled) {
  QuestionDialogViewController::Init(std::move(title), std::move(description));
  SetUpCheckBox(startEnabled);
  return *this;
}

TestDeckDialogViewController& TestDeckDialogViewController::Init(std::string title, std::string description,
                                                                 bool startEnabled, std::string okButtonText,
                                                                 std::string cancelButtonText) {
  QuestionDialogViewController::Init(std::move(title), std::move(description), std::move(okButtonText),
                                     std::move(cancelButtonText));
  if (!OffersTournamentLevels())
    ServiceLocator::GetUserData()->UseTournamentLevelCards = startEnabled = false;
  SetUpCheckBox(startEnabled);
  return *this;
}

TestDeckDialogViewController& TestDeckDialogViewController::OnTournamentCardsToggleCallback(
    Callback<void(bool)> toggleCallback) {
  _toggleCallback = std::move(toggleCallback);
  return *this;
}

void TestDeckDialogViewController::SetUpCheckBox(bool isOn) {
  const SceneObject& view = *GetQuestionDialogPresenter()->GetObject();
  Engine::Toggle& box = Views::GetPresenter<TestDeckDialogViewPresenter>(view).GetTournamentCardsCheck();
  box.SetIsOn(isOn);
  box.Changed.Add({this, [this, &box] { _toggleCallback(box.IsOn()); }});
}

}  // namespace KT::BuildMap::UI::QuestionDialog::Controllers

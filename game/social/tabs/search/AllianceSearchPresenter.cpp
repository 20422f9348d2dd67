#include "game/social/tabs/search/AllianceSearchPresenter.h"

#include "engine/physics/Collider.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceSearchPresenter>("KT.BuildMap.UI.Alliance.Presenters.AllianceSearchPresenter");
});

}  // namespace

void AllianceSearchPresenter::ShowLabel(std::string text) {
  _labelSearch->GetObject()->SetIsActive(!text.empty());
  _labelSearch->SetText(std::move(text));
}

void AllianceSearchPresenter::EnableSearchButton(bool isEnabled) {
  const SceneObject& button = *_searchButton->GetObject();
  GUIController::EnableButtonColor(button, isEnabled);
  ServiceLocator::GetGUIController()->ChangeAtlas(button, !isEnabled);
  Engine::Require(button.Get<Engine::Collider>())->SetIsEnabled(isEnabled);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters

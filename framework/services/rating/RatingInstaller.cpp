#include "framework/services/rating/RatingInstaller.h"

#include "framework/attributes/storage/AttrStorages.h"
#include "framework/attributes/storage/StorageInstaller.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/rating/AppRater.h"
#include "framework/services/rating/DefaultAppRaterGUI.h"

namespace Quarrow::Rating {

ENGINE_REGISTER([] { Engine::Register<RatingInstaller>("Quarrow.Rating.RatingInstaller"); });

void RatingInstaller::InstallBindings() {
  auto& container = GetContainer();
  Bind<Dependency::IInitializable>(container).ToInstance(this);
  Rebind<AppRater>(container).ToMethod<AppRater>({this, &RatingInstaller::CreateAppRater},
                                                 {this, &RatingInstaller::SetupAppRater});
  Rebind<IAppRater>(container).ToLookup<AppRater>();
  Bind<IDisposable>(container).ToLookup<AppRater>();
}

void RatingInstaller::Initialize() {
  Resolve<IAppRater>(GetContainer());
}

Dependency::Provided<AppRater> RatingInstaller::CreateAppRater() {
  auto* device = Resolve<Hardware::IDeviceInfo>(GetContainer());
  auto* storage =
      Resolve<Attributes::IAttrStorage>(GetContainer(), Attributes::StorageInstaller::VolatileTag);
  return Engine::Make<AppRater>(*Engine::Require(device), *Engine::Require(storage));
}

void RatingInstaller::SetupAppRater(AppRater& rater) {
  rater.SetGUI(
      Engine::Make<DefaultAppRaterGUI>(*Engine::Require(Resolve<Alert::IAlertView>(GetContainer()))));
  rater.StoreUrl = Settings.StoreUrl;
  rater.UsesUntilPrompt = Settings.UsesUntilPrompt;
  rater.EventsUntilPrompt = Settings.EventsUntilPrompt;
  rater.DaysUntilPrompt = Settings.DaysUntilPrompt;
  rater.DaysBeforeReminding = Settings.DaysBeforeReminding;
  rater.UserLevelUntilPrompt = Settings.UserLevelUntilPrompt;
  rater.MaxPromptsPerDay = Settings.MaxPromptsPerDay;
  rater.CheckDayReset();
}

}  // namespace Quarrow::Rating

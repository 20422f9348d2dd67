#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Rating {

class AppRater;

/// For a game that makes no rater of its own: binds one that asks with a plain alert.
class RatingInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  struct SettingsData {
    std::string StoreUrl;
    int UsesUntilPrompt = 20;
    int EventsUntilPrompt = -1;
    std::int64_t DaysUntilPrompt = 30;
    std::int64_t DaysBeforeReminding = 1;
    int UserLevelUntilPrompt = 20;
    int MaxPromptsPerDay = -1;
    /// Accepted in the settings; a return from the background never asks.
    bool PromptAfterBackground = true;
  };
  SettingsData Settings;

  void InstallBindings() override;
  void Initialize() override;

 private:
  Dependency::Provided<AppRater> CreateAppRater();
  void SetupAppRater(AppRater& rater);

  BOOST_DESCRIBE_CLASS(RatingInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(RatingInstaller::SettingsData, (),
                      (StoreUrl, UsesUntilPrompt, EventsUntilPrompt, DaysUntilPrompt, DaysBeforeReminding,
                       UserLevelUntilPrompt, MaxPromptsPerDay, PromptAfterBackground))

}  // namespace Quarrow::Rating

#pragma once

#include "engine/core/Ref.h"
#include "framework/services/alert/IAlertView.h"
#include "framework/services/rating/IAppRater.h"

namespace Quarrow::Rating {

/// Asks with a plain alert.
class DefaultAppRaterGUI final : public IAppRaterGUI, public Engine::Watched {
 public:
  explicit DefaultAppRaterGUI(const Alert::IAlertView& prototype) : _prototype(prototype) {}

  bool Show(bool showLaterButton) override;
  void SetAppRater(IAppRater* appRater) override { _appRater = appRater; }

 private:
  void OnResult(int button);

  const Alert::IAlertView& _prototype;
  Engine::Ref<IAppRater> _appRater;
};

}  // namespace Quarrow::Rating

#pragma once

#include "framework/services/crosspromotion/CrossPromotionManager.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Network {
class HttpRequest;
}
namespace KT::Common::Services {
class ILoginService;
}

namespace KT {

/// The part of the map's HUD that has the campaign's icon, "Retained/CrossPromoButton".
struct ICrossPromoButtonHost {
  virtual ~ICrossPromoButtonHost() = default;
  virtual void ShowButtonCrossPromo(Quarrow::CrossPromotion::CrossPromotionManager& manager) = 0;
};

/// Takes a campaign from the login, and holds it back until the main tutorial is over: it starts two seconds
/// after that, or after the first intro that follows.
class KTCrossPromotionManager final : public Quarrow::CrossPromotion::CrossPromotionManager {
 public:
  KTCrossPromotionManager(Quarrow::Utils::ICoroutineRunner& updateRunner,
                          Quarrow::ServerEvents::IEventTracker& eventTracker,
                          Common::Services::ILoginService& login, Event<>& gameStateLoaded);

  bool IsMainTutorialCompleted() const;
  void StartCrossPromo();
  /// Where the campaign has an icon and its pictures have arrived; never in a battle.
  void ShowButtonCrossPromo();
  void ShowPopupCrossPromo() { TryOpenPopup(); }
  /// By itself the popup opens over nothing else, and not before a tutorial.
  bool CanOpenPopupCrossPromo() const;

 private:
  void ParseCrossPromo(const std::shared_ptr<Quarrow::Attributes::Attr>& data);
  void OnLoginHttpRequest(Quarrow::Network::HttpRequest& request);
  void OnStartCrossPromo();
  Routine StartSoon();
  void CreatePopupCrossPromo();

  Quarrow::Utils::ICoroutineRunner& _updateRunner;
  bool _hasPlayer = false;
  bool _hasStarted = false;
};

}  // namespace KT

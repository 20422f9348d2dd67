#pragma once

#include "engine/render/Texture.h"
#include "framework/services/crosspromotion/CrossPromotionInstaller.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"
#include "tests/framework/services/PhoneFixture.h"
#include "tests/support/LoopbackServer.h"

namespace Quarrow::CrossPromotion {

/// A manager, and a campaign of three banners whose images a server has.
class CampaignFixture : public PhoneFixture {
 protected:
  CampaignFixture() {
    BindNeighbours();
    Bind<CrossPromotionManager>(Container).ToInstance(&Manager);
    Dependency::Install<CrossPromotionInstaller>(Container);
    Resolve<CrossPromotionManager>(Container);
    Manager.CreateIcon = {this, [this] { Created.push_back("icon"); }};
    Manager.CreatePopup = {
        this, [this] { Created.push_back(Manager.IsAutoOpened() ? "popup by itself" : "popup"); }};
    Campaign->SetValue("icon_src", Server.GetUrl("icon.png"));
    Campaign->SetValue("popup_title", Server.GetUrl("title.png"));
    for (const auto& [key, banner] : Campaign->Get("banners")->AsDic()->GetEntries()) {
      for (const char* image : {"button", "background", "icon"})
        banner->AsDic()->SetValue(image, Server.GetUrl("banner.png"));
    }
  }

  /// Logs in and starts the campaign, whose downloads take so many seconds.
  void Run(double seconds = 0) {
    Events->TriggerGameWillRestart();
    Manager.Init(*Campaign);
    TakeTracked();
    Manager.Start();
    Clock.Advance(seconds);
    Testing::PollUntil([this] { Wait(0); },
                       [this] { return Manager.AreAssetsReady() || !Tracker.Events.empty(); });
  }

  const Testing::LoopbackServer Server{
      [png = Engine::Texture(2, 1, std::vector<std::uint8_t>(8)).EncodePng()](const auto& request) {
        return Testing::LoopbackServer::Answer(request.Target.ends_with(".png") ? 200 : 404, png);
      }};
  const std::shared_ptr<Attributes::AttrDic> Campaign = ParseDic(R"({
    "id": "spring", "aspect_ratio": 2, "popup_height_factor": 1.5, "popup_freq": "86400", "popup_timeout": 10,
    "track_timeout": 2, "icon_id": 9, "show_popup": true, "show_icon": true, "check_apps": {"a": "x.y", "b": "z.w"},
    "banners": {"a": {"id": 7, "app_id": "x.y", "game": "Farm", "ribbon": true}, "b": {"id": 7, "game": "Twice"},
                "c": {"id": 3, "app_id": "z.w", "game": "Ships"}, "d": {"id": 5, "game": "This", "current": true}}})");
  CrossPromotionManager Manager{*Runner};
  std::vector<std::string> Created;
};

}  // namespace Quarrow::CrossPromotion

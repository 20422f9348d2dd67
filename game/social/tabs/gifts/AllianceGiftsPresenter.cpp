#include "game/social/tabs/gifts/AllianceGiftsPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceGiftsPresenter>("KT.BuildMap.UI.Alliance.Presenters.AllianceGiftsPresenter");
});

}  // namespace
}  // namespace KT::BuildMap::UI::Alliance::Presenters

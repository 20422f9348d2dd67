#pragma once

#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The panel beside the gifts, with the button that clears the spent ones away.
class AllianceGiftsPresenter final : public BaseViewPresenter {
 public:
  Event<> EventClearAllGifts;

 private:
  void OnClearAllGiftsAlliance() { EventClearAllGifts(); }

  BOOST_DESCRIBE_CLASS(AllianceGiftsPresenter, (BaseViewPresenter), (), (), (OnClearAllGiftsAlliance))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceGiftsPresenter;
}

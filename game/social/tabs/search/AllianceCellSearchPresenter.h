#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/social/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The row of an alliance that was found.
class AllianceCellSearchPresenter final : public BaseViewPresenter {
 public:
  /// `showAlliance` gets the id of a row that is pressed.
  void Init(const KTAllianceBasicData& alliance, Callback<void(const std::string&)> showAlliance);

 private:
  void OnSearchAlliance() { _callbackShowAlliance(_allianceId); }

  Ref<Picture> _allianceIcon, _countryFlag;
  Ref<Label> _allianceName, _allianceLevel, _allianceMembers, _allianceTrophies;
  std::string _allianceId;
  Callback<void(const std::string&)> _callbackShowAlliance;

  BOOST_DESCRIBE_CLASS(AllianceCellSearchPresenter, (BaseViewPresenter), (), (),
                       (_allianceIcon, _countryFlag, _allianceName, _allianceLevel, _allianceMembers,
                        _allianceTrophies, OnSearchAlliance))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceCellSearchPresenter;
}

/*
 * Hands the user, app and key to the attribution SDK, and turns its conversion answer into an
 * event. The answer comes back through a callback into ParseDataReceived, which raises
 * OnDataReceived for non-organic installs only.
 */
#include "framework/services/marketing/MarketingTrackers.h"

#include "engine/platform/Services.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/Log.h"

namespace Quarrow::Marketing {

using Sdk = Engine::Supplied<Engine::Attribution>;

std::shared_ptr<Attributes::AttrDic> TrackerAttributionData::ToAttrDic() const {
  return Attributes::MakeDic({{"source", TrackerName}, {"detail", Data}});
}

void QuarrowAppsFlyer::SetUserID(const std::string& userID) {
  Sdk::Get().SetUser(userID);
}

void QuarrowAppsFlyer::SetDebugMode(bool debugMode) {
  Sdk::Get().SetIsDebugging(debugMode);
}

void QuarrowAppsFlyer::TrackInstall(bool isNewInstall) {
  Sdk::Get().SetApp(AppID);
  // An app that has run before asks for no conversion data, so its listeners hear nothing from
  // this call.
  if (isNewInstall && _trackerDelegate) {
    Sdk::Get().LoadConversion(
        {&*_trackerDelegate, [this](const std::string& data) { ParseDataReceived(data); }});
  }
  Sdk::Get().SetKey(AppsFlyerKey);
}

void QuarrowAppsFlyer::ParseDataReceived(const std::string& data) {
  // Covers the listeners as well as the parsing: a standard exception from either is logged and
  // does not travel back into the SDK's callback.
  try {
    const auto conversion = Attributes::JsonAttrParser().ParseString(data)->AsDic();
    if (conversion->Get<std::string>("af_status") == "Non-organic") OnDataReceived({TrackerName, data});
  } catch (const std::exception& failure) {
    LOG_X(failure);
  }
}

}  // namespace Quarrow::Marketing

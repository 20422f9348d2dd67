#pragma once

#include "game/services/utilities/Singleton.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::Rest {

/// A small client for trying out a JSON service. Each request is a routine for the caller to run, and ends
/// with one of its two callbacks: with the reply's body, or with a message for the player.
class Server final : public Singleton<Server> {
 public:
  using Reply = Callback<void(const std::string&)>;

  /// Ends with a slash.
  static inline std::string ServerURL;
  /// Names the media type that is asked for: "application/vnd.VENDOR+json".
  static inline std::string Vendor = "service";
  /// In seconds of game time.
  static inline float ServerTimeOut = 20;

  Routine doGet(std::string serviceURL, Reply onSuccess, Reply onFailed);
  Routine doPost(std::string serviceURL, const Quarrow::Attributes::AttrDic& jsonObject, Reply onSuccess,
                 Reply onFailed);
  Routine doPut(std::string serviceURL, const Quarrow::Attributes::AttrDic& jsonObject, Reply onSuccess,
                Reply onFailed);
  Routine doDelete(std::string serviceURL, Reply onSuccess, Reply onFailed);
  bool IsLoading() const { return _isLoading; }

  /// Header lines for a body of either kind.
  static std::string GetJSONHeaders() { return GetHeaders("application/json"); }
  static std::string GetFormHeaders() { return GetHeaders("application/x-www-form-urlencoded"); }

  /// Raises the event with a sample document, unless a request is under way. Nothing is sent.
  static void GetBuilding();
  static inline Event<const std::string&> GetMyBuildingSuccess;

 private:
  struct Verb {
    const char* Method;
    const char* StartLine;
    const char* SuccessLine;
  };

  static std::string GetHeaders(const std::string& contentType);
  Routine Send(Verb verb, std::string serviceURL, std::string body, Reply onSuccess, Reply onFailed);

  bool _isLoading = false;
};

}  // namespace KT::Rest

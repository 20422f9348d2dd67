#pragma once

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/realtime/wamp/WAMPRequest.h"

/// A message of WAMP version 2 is a JSON array that begins with its code.
namespace Quarrow::WAMP {

namespace MsgCode {
inline constexpr int HELLO = 1;          // realm, details
inline constexpr int WELCOME = 2;        // session, details
inline constexpr int ABORT = 3;          // details, reason
inline constexpr int CHALLENGE = 4;      //
inline constexpr int AUTHENTICATE = 5;   //
inline constexpr int GOODBYE = 6;        // details, reason
inline constexpr int ERROR = 8;          // the request's code, request, details, error, [args], [kwargs]
inline constexpr int PUBLISH = 16;       // request, options, topic, args, [kwargs]
inline constexpr int PUBLISHED = 17;     // request, publication
inline constexpr int SUBSCRIBE = 32;     // request, options, topic
inline constexpr int SUBSCRIBED = 33;    // request, subscription
inline constexpr int UNSUBSCRIBE = 34;   // request, subscription
inline constexpr int UNSUBSCRIBED = 35;  // request
inline constexpr int EVENT = 36;         // subscription, publication, details, [args], [kwargs]
inline constexpr int CALL = 48;          // request, options, procedure, args, [kwargs]
inline constexpr int CANCEL = 49;        //
inline constexpr int RESULT = 50;        // request, details, [args], [kwargs]
// The role of the callee, which this client doesn't take.
inline constexpr int REGISTER = 64;
inline constexpr int REGISTERED = 65;
inline constexpr int UNREGISTER = 66;
inline constexpr int UNREGISTERED = 67;
inline constexpr int INVOCATION = 68;
inline constexpr int INTERRUPT = 69;
inline constexpr int YIELD = 70;
}  // namespace MsgCode

/// `MakeMessage(MsgCode::GOODBYE, details, "reason")`
template <class... Elements>
std::shared_ptr<AttrList> MakeMessage(const Elements&... elements) {
  std::vector<Attributes::AttrChild> children;
  children.reserve(sizeof...(elements) + 1);
  (children.emplace_back(elements), ...);
  return Engine::Make<AttrList>(std::move(children));
}

/// Reads a message that came, and throws a `FormatError` where it hasn't the form that is asked for:
/// "Invalid RESULT message structure - length must be 3, 4 or 5".
class MessageReader {
 public:
  MessageReader(const AttrList& message, const char* name) : _message(message), _name(name) {}

  void RequireLength(int least, int most) const;
  /// `what` names the element in the error.
  std::int64_t GetInteger(int index, const char* what) const;
  /// Throws `complaint` for a list or a dictionary.
  std::string GetText(int index, const char* complaint) const;
  // Null where the message ends before the element.
  Args GetList(int index, const char* what) const;
  Kwargs GetDictionary(int index, const char* what) const;

 private:
  Attributes::PlainValue GetValue(int index, const char* what, const char* demand) const;
  [[noreturn]] void Refuse(const std::string& complaint) const;

  const AttrList& _message;
  const char* _name;
};

}  // namespace Quarrow::WAMP

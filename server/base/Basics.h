#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"

/// The words that all of the backend uses.
namespace Server {

using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;
using Quarrow::Attributes::MakeDic;
using Quarrow::Attributes::SetAll;

using Node = std::shared_ptr<Attr>;
using Dic = std::shared_ptr<AttrDic>;
using List = std::shared_ptr<AttrList>;

/// Names a player, an alliance or another record; 0 is nobody. It travels as a decimal text.
using Id = std::int64_t;
/// A duration, or a moment counted from 1970.
using Seconds = std::int64_t;

inline constexpr Seconds kDay = 24 * 60 * 60;
/// By how much the client's countdowns may differ from ours.
inline constexpr Seconds kClockSlack = 5;

/// Why something that a client asked for isn't done. The codes are HTTP statuses, in commands and calls too.
class Refusal : public std::runtime_error {
 public:
  static constexpr int kMalformed = 400;
  static constexpr int kForbidden = 403;
  static constexpr int kUnknown = 404;
  static constexpr int kConflict = 409;
  /// The fault is the backend's own.
  static constexpr int kFailed = 500;

  Refusal(int code, const std::string& message) : std::runtime_error(message), _code(code) {}

  int GetCode() const { return _code; }
  /// The form in which the client reads errors.
  Dic ToDic() const { return MakeDic({{"code", _code}, {"message", what()}}); }

 private:
  int _code;
};

[[noreturn]] void Refuse(int code, const char* why);
inline void Demand(bool condition, int code, const char* otherwise) {
  if (!condition) Refuse(code, otherwise);
}

std::string ToJson(const Attr& node);
/// Refuses what isn't JSON.
Node ParseJson(std::string text);
/// For what a client has sent: refuses also a list, and more than any client has to say.
Dic ParseRecord(std::string text);

/// The member as a dictionary or list; an empty one where it is something else or missing.
Dic GetDic(const AttrDic& parent, std::string_view key);
List GetList(const AttrDic& parent, std::string_view key);
/// The member as a text, which is refused where it has more characters than the limit.
std::string GetText(const AttrDic& parent, std::string_view key, std::size_t limit);

inline List MakeList() {
  return Engine::Make<AttrList>();
}

/// A list with what `describe` makes of each item: a node or a plain value.
template <class Items, class Describe>
List MakeList(const Items& items, Describe&& describe) {
  List list = MakeList();
  for (const auto& item : items) {
    if constexpr (std::convertible_to<decltype(describe(item)), Node>) {
      list->Add(describe(item));
    } else {
      list->AddValue(describe(item));
    }
  }
  return list;
}

template <class Items>
List MakeList(const Items& items) {
  return MakeList(items, [](const auto& item) { return item; });
}

/// The first item with that value in the member; null where there is none.
template <class Items, class Member, class Value>
auto FindBy(Items& items, Member member, const Value& value) -> decltype(&*items.begin()) {
  for (auto& item : items) {
    if (item.*member == value) return &item;
  }
  return nullptr;
}

/// Whether there was such an item.
template <class Item, class Member, class Value>
bool EraseBy(std::vector<Item>& items, Member member, Value value) {
  return std::erase_if(items, [&](const Item& item) { return item.*member == value; }) > 0;
}

/// Appends to a list that forgets its oldest items beyond the limit.
template <class Item>
void Append(std::vector<Item>& items, std::type_identity_t<Item> item, std::size_t limit) {
  items.push_back(std::move(item));
  if (items.size() > limit) items.erase(items.begin(), items.end() - static_cast<std::ptrdiff_t>(limit));
}

/// Which of the items that others have sent to a player makes room for the next: the oldest of whoever has
/// sent the most, so that nobody pushes out a friend's.
template <class Items, class GetSender>
auto FindSurplus(Items& items, GetSender getSender) {
  std::map<Id, int> amounts;
  for (const auto& item : items) ++amounts[getSender(item)];
  return std::ranges::max_element(items, {}, [&](const auto& item) { return amounts[getSender(item)]; });
}

}  // namespace Server

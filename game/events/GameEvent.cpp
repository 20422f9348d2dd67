#include "game/events/GameEvent.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"

namespace KT::Common::Events {

bool GameEvent::IsMatching(const AttrDic* data, std::string_view key, std::int32_t value) {
  return !data || !data->ContainsKey(key) || data->Get<std::int32_t>(key) == value;
}

bool GameEvent::IsMatching(const AttrDic* data, std::string_view key, bool value) {
  return !data || !data->ContainsKey(key) || data->Get<bool>(key) == value;
}

bool GameEvent::IsMatching(const AttrDic* data, std::string_view key, const std::string& value) {
  if (!data || !data->ContainsKey(key)) return true;
  return !value.empty() && Engine::EqualIgnoringCase(data->Get<std::string>(key), value);
}

}  // namespace KT::Common::Events

#include "game/battle/sim/BattleLog.h"

namespace Game::DeterministicBattle {

std::string BattleLog::Value::ToString() const {
  return _isFix64 ? Fix64::FromRaw(_raw).ToString() : std::to_string(_raw);
}

std::string BattleLog::ToString() const {
  std::string text;
  for (const Line& line : _lines) {
    for (const char* next = line.Format; *next; ++next) {
      if (next[0] == '{' && next[1] >= '0' && next[1] <= '2' && next[2] == '}') {
        text += line.Values[next[1] - '0'].ToString();
        next += 2;
      } else {
        text += *next;
      }
    }
    text += '\n';
  }
  return text;
}

}  // namespace Game::DeterministicBattle

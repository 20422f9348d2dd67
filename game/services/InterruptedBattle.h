#pragma once

#include <string>

/// The battle that the player is in, as the device remembers it. One of the training camp that a closed game
/// has interrupted is found at the next login.
namespace KT::InterruptedBattle {

void Remember(const std::string& battleId);
/// It is one of the training camp. The next login gives it up, unless it has ended.
void RememberTrainingCamp();

/// Empty for none.
std::string FindId();
bool IsInTrainingCamp();

void Forget();
/// The backend knows how it ended. Its id stays.
void ForgetTrainingCamp();

}  // namespace KT::InterruptedBattle

#pragma once

#include <string>

/// The device remembers the battle that the player is in. A game that is closed meanwhile finds it at the
/// next login.
namespace KT::InterruptedBattle {

void Remember(const std::string& battleId);
/// It is one of the training camp, which the next login gives up.
void RememberTrainingCamp();

/// Empty for none.
std::string FindId();
bool IsInTrainingCamp();

void Forget();
/// The backend knows how it ended. Its id stays.
void ForgetTrainingCamp();

}  // namespace KT::InterruptedBattle

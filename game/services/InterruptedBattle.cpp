#include "game/services/InterruptedBattle.h"

#include "engine/resources/Preferences.h"

namespace KT::InterruptedBattle {
namespace {

constexpr char kId[] = "CurrentBattleUniqueId";
constexpr char kTrainingCamp[] = "TrainingCampBattleInProgress";

}  // namespace

void Remember(const std::string& battleId) {
  Engine::Preferences::Get().SetText(kId, battleId);
}

void RememberTrainingCamp() {
  Engine::Preferences::Get().SetInt(kTrainingCamp, 1);
}

std::string FindId() {
  return Engine::Preferences::Get().GetText(kId);
}

bool IsInTrainingCamp() {
  return Engine::Preferences::Get().Has(kTrainingCamp);
}

void Forget() {
  Engine::Preferences::Get().Delete(kId);
}

void ForgetTrainingCamp() {
  Engine::Preferences::Get().Delete(kTrainingCamp);
}

}  // namespace KT::InterruptedBattle

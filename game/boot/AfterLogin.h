#pragma once

/// What is done once the configuration and the player are known, before the first scene.
namespace KT::Common::Services::AfterLogin {

/// The leagues, the inbox, the store's products, how often the game saves, and where bundles come from.
void CatchUp();
/// One of the training camp that the last run never finished counts as given up.
void SurrenderInterruptedTrainingBattle();
void StartPreloading();

}  // namespace KT::Common::Services::AfterLogin

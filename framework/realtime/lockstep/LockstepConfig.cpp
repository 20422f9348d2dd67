/*
 * Checks the lengths of a battle and turns the settings of match, client and host into wire data,
 * text or attributes. Each form picks its own fields, so a new setting has to be added to each
 * form that needs it.
 */
#include "framework/realtime/lockstep/LockstepConfig.h"

#include "framework/attributes/AttrDic.h"
#include "framework/core/math/XRandom.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Lockstep {

using Attributes::AttrDic;
using Utils::Format;

bool LockstepConfig::IsValid() const {
  // The first test also guards the division. That rounds down: turns of 100 with steps of 10 give
  // 10, and a turn shorter than a step gives 0 and is valid.
  return SimulationStepDuration > 0 && CommandStepDuration > 0 &&
         CommandStepDuration / SimulationStepDuration <= MaxStepsInTurn;
}

void LockstepConfig::Deserialize(IO::IReader& reader) {
  // Same order as in `Serialize`. Nothing is checked here; `LockstepClient::SetConfig` refuses
  // lengths that can't run.
  CommandStepDuration = reader.ReadInt32();
  SimulationStepDuration = reader.ReadInt32();
}

void LockstepConfig::Serialize(IO::IWriter& writer) const {
  writer.Write(CommandStepDuration);
  writer.Write(SimulationStepDuration);
}

std::string LockstepConfig::ToString() const {
  return Format("[LockstepConfig\nSimulationStepDuration:{0}\nCommandStepDuration:{1}]",
                SimulationStepDuration, CommandStepDuration);
}

std::shared_ptr<AttrDic> LockstepConfig::ToAttr() const {
  auto attributes = Engine::Make<AttrDic>();
  attributes->SetValue(CommandStepDurationAttrKey, CommandStepDuration);
  attributes->SetValue(SimulationStepDurationAttrKey, SimulationStepDuration);
  attributes->SetValue(MaxSkippedEmptyTurnsAttrKey, MaxSkippedEmptyTurns);
  return attributes;
}

// Each default construction generates its own seed, so equal battles need this one passed on.
LockstepGameParams::LockstepGameParams() : RandomSeed(Utils::XRandom::GenerateSeed()) {}

std::string LockstepClientConfig::ToString() const {
  return Format(
      "[LockstepClientConfig\nLocalSimulationDelay:{0}\nMaxSimulationStepsPerFrame:{1}\nSpeedFactor:{2}\n"
      "RecoverGracefully:{3}\nGracefulTurnReceptionDurationFactor:{4}\n"
      "TurnReceptionDurationAverageSize:{5}]",
      LocalSimulationDelay, MaxSimulationStepsPerFrame, SpeedFactor, RecoverGracefully,
      GracefulTurnReceptionDurationFactor, TurnReceptionDurationAverageSize);
}

std::string LockstepServerConfig::ToString() const {
  return Format("[LockstepServerConfig\nMaxPlayers:{0}\nClientStartDelay:{1}\nClientSimulationDelay:{2}\n]",
                int{MaxPlayers}, ClientStartDelay, ClientSimulationDelay);
}

std::shared_ptr<AttrDic> LockstepServerConfig::ToAttr() const {
  auto attributes = Engine::Make<AttrDic>();
  // Widened so that the byte is stored as a number and not as a character.
  attributes->SetValue(MaxPlayersAttrKey, int{MaxPlayers});
  attributes->SetValue(ClientStartDelayAttrKey, ClientStartDelay);
  attributes->SetValue(ClientSimulationDelayAttrKey, ClientSimulationDelay);
  return attributes;
}

}  // namespace Quarrow::Lockstep

#include "game/battle/net/live/ConnectionErrors.h"

#include "framework/realtime/rooms/PhotonNetworkBase.h"

namespace Game::Network::Controllers {

ErrorRemedy ChooseRemedy(const Quarrow::Base::Error& error) {
  using namespace ClientControllerErrorCode;
  constexpr auto kUnresponsiveServer =
      static_cast<int>(Quarrow::Network::PhotonNetworkBase::ErrorType::UnresponsiveServerError);
  const auto says = [&error](std::string_view text) { return error.Msg.find(text) != std::string::npos; };
  const auto saysCode = [&says](int code) { return says(std::to_string(code)); };

  if (says("DisconnectByServerLogic")) return ErrorRemedy::GiveUp;
  // A full room still holds the seat of this player's old connection.
  if (error.Code == PlayerReadyTimeout || error.Code == kUnresponsiveServer ||
      saysCode(Engine::RoomErrorCode::GameFull))
    return ErrorRemedy::DisconnectAndRetry;
  if (says("DisconnectByClientTimeout") || says("DisconnectByServerTimeout"))
    return ErrorRemedy::RetryWhenDisconnected;
  if (saysCode(Engine::RoomErrorCode::GameDoesNotExist) || says("404")) return ErrorRemedy::ReportMissingGame;
  if (saysCode(ConfigChanges)) return ErrorRemedy::ReportChangedConfiguration;
  if (error.Code == ConnectionTimeout || says("Failed to connect: ExceptionOnConnect") ||
      says("Failed to connect: InternalReceiveException"))
    return ErrorRemedy::RetryNow;
  return ErrorRemedy::Report;
}

}  // namespace Game::Network::Controllers

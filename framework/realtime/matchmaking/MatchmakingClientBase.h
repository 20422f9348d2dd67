#pragma once

#include "framework/realtime/matchmaking/IMatchmakingClient.h"
#include "framework/realtime/transport/DelegateList.h"

namespace Quarrow::Matchmaking {

/// The room and the delegates, which every matchmaking client keeps. A delegate may dispose the client, but
/// the client must live until it has called them all.
class MatchmakingClientBase : public IMatchmakingClient, public Engine::Watched {
 public:
  const std::string& GetRoom() const override { return _room; }
  void SetRoom(std::string value) override { _room = std::move(value); }
  void AddDelegate(IMatchmakingClientDelegate* delegate) final { _delegates.Add(delegate); }
  void RemoveDelegate(IMatchmakingClientDelegate* delegate) final { _delegates.Remove(delegate); }
  void Clear() override {}

 protected:
  using Delegate = IMatchmakingClientDelegate;
  Network::DelegateList<Delegate> _delegates;

 private:
  std::string _room;
};

}  // namespace Quarrow::Matchmaking

#include "server/http/Packets.h"

#include "engine/core/Console.h"
#include "server/matches/Duels.h"
#include "server/rules/Battles.h"
#include "server/rules/Chests.h"
#include "server/social/Bills.h"
#include "server/social/Gifts.h"
#include "server/social/Inbox.h"
#include "server/tables/SavedGames.h"

namespace Server::Packets {
namespace {

constexpr int kClockAhead = 472;
/// A client whose clock is further ahead has had it put forward since its login.
constexpr Seconds kClockTolerance = 120;
constexpr int kTooMuch = 413;
constexpr int kMostCommands = 2000;
/// Of the last packet's commands, and of what was pushed.
constexpr int kMostAcks = 2 * kMostCommands;
constexpr std::size_t kLongestCommandId = 64;
/// Many times what a client ever asks for at once.
constexpr std::size_t kLargestAnswer = 2 << 20;
/// Of the answers to one packet. In a month of play, none kept more than a kilobyte.
constexpr std::size_t kMostKept = 128 << 10;
/// The game of a player who has everything, and an inbox full of rewards, takes a fifth of this.
constexpr std::size_t kLargestSavedGame = 256 << 10;

Node Refuse(const Realm& realm, const Player& caller, const AttrDic& command, const Refusal& refusal) {
  realm.NoteRefusal(caller.Id, command.Get<std::string>("cmd"), refusal.what());
  return MakeDic({{"error", refusal.ToDic()}});
}

/// An unknown command is done, since any error restarts the game.
Node Run(Realm& realm, const Routes& routes, const Player& caller, const AttrDic& command) {
  const auto name = command.Get<std::string>("cmd");
  const Dic arguments = GetDic(command, "args");
  realm.Note(caller.Id, name, *arguments);
  arguments->SetValue(Routes::kDoneAt, command.Get<Seconds>("ts"));
  const auto route = routes.Commands.find(name);
  Node response;
  try {
    if (route != routes.Commands.end())
      realm.Transact([&] { response = route->second(realm, caller, *arguments); });
  } catch (const Refusal& refusal) {
    return Refuse(realm, caller, command, refusal);
  } catch (const Database::Failure&) {
    // The client sends the packet again, and by then the disk may have room.
    throw;
  } catch (const std::exception&) {
    Engine::Console::WriteCaught("Backend: carrying out a command");
    return Refuse(realm, caller, command, {Refusal::kFailed, "The backend has failed."});
  }
  return response ? response : MakeDic();
}

/// How long a packet's answers are, and those among them that the books keep.
struct Sizes {
  std::size_t All = 0;
  std::size_t Kept = 0;
};

/// Adds the length of the answer to the sizes.
Node RunOnce(Realm& realm, const Routes& routes, const Player& caller, const std::string& id,
             const AttrDic& command, Sizes& sizes) {
  if (auto earlier = realm.Books.FindAnswer(caller.Id, id)) {
    sizes.All += earlier->size();
    sizes.Kept += earlier->size();
    return ParseJson(std::move(*earlier));
  }
  const std::int64_t edits = realm.Books.CountEdits();
  Node response = Run(realm, routes, caller, command);
  const std::string json = ToJson(*response);
  sizes.All += json.size();
  // A command that only reads can run once more when it comes again, so its answer isn't kept. A refusal is:
  // it stands, even if the command would succeed by then.
  const bool hasOnlyRead = realm.Books.CountEdits() == edits && !response->AsDic()->ContainsKey("error");
  if (!hasOnlyRead) {
    sizes.Kept += json.size();
    realm.Books.SetAnswer(caller.Id, id, json, realm.GetNow());
  }
  return response;
}

Node Save(Realm& realm, const Player& caller, const AttrDic& arguments) {
  // The login hands back nothing else.
  if (arguments.Get<std::string>("key") != SavedGames::kKey) return nullptr;
  const Dic game = GetDic(arguments, "value");
  Gifts::Confirm(realm, caller, *game);
  Duels::Confirm(realm, caller, *game);
  Bills::Confirm(realm, caller, *game);
  Demand(game->GetCount() > 0, Refusal::kMalformed, "This is no saved game.");
  const std::string json = ToJson(*game);
  Demand(json.size() <= kLargestSavedGame, kTooMuch, "This saved game is too large.");
  Chests::NoteTier(realm, caller, *game);
  realm.Books.SetSaved(caller.Id, SavedGames::kKey, json);
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Commands["sync"] = Save;
}

std::string Answer(Realm& realm, const Routes& routes, const Player& caller, const AttrDic& packet) {
  const List commands = GetList(packet, "commands");
  Demand(packet.ContainsKey("pid") && commands->GetCount() <= kMostCommands, Refusal::kMalformed,
         "This is no packet.");
  Demand(packet.Get<Seconds>("ts") <= realm.GetNow() + kClockTolerance, kClockAhead,
         "The device's clock is ahead.");
  const List acks = GetList(packet, "acks");
  Demand(acks->GetCount() <= kMostAcks, Refusal::kMalformed, "These are too many acknowledgements.");
  Inbox::MarkDelivered(realm, caller, *acks);
  Chests::Confirm(realm, caller, *acks);
  Battles::Confirm(realm, caller, *acks);

  const Dic answers = MakeDic();
  Sizes sizes;
  for (const Node& element : commands->GetElements()) {
    Demand(element && element->IsDic(), Refusal::kMalformed, "This is no command.");
    const Dic command = element->AsDic();
    const std::string id = GetText(*command, "cid", kLongestCommandId);
    Demand(!id.empty(), Refusal::kMalformed, "A command needs an id.");
    const Node response =
        sizes.All <= kLargestAnswer && sizes.Kept <= kMostKept
            ? RunOnce(realm, routes, caller, id, *command, sizes)
            : Refuse(realm, caller, *command, {kTooMuch, "This packet asks for too much at once."});
    answers->Set(id, MakeDic({{"response", response}}));
  }

  Battles::SettleLeftBattle(realm, caller);
  const Dic pushes = Inbox::DescribePushes(realm, caller);
  if (const Dic lost = Battles::DescribeLostBattle(realm, caller)) pushes->Set(caller.LostBattle, lost);
  Duels::AddPushes(realm, caller, *pushes);
  const std::string packetId = std::to_string(packet.Get<int>("pid"));
  return ToJson(*MakeDic({{"packets", MakeDic({{packetId, MakeDic({{"commands", answers}})}})},
                          {"push", MakeDic({{"commands", pushes}})}}));
}

void ForgetOldAnswers(Realm& realm, const Player& player) {
  // The day's are kept for a client that restarts with commands still waiting.
  realm.Books.ForgetAnswers(player.Id, realm.GetNow() - kDay);
}

}  // namespace Server::Packets

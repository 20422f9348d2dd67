#include "server/rules/Waits.h"

#include "game/model/chests/ChestModelList.h"
#include "server/social/Donations.h"

namespace Server::Waits {
namespace {

using KT::Model::Chests::ChestModel;
using ChestType = ChestModel::ChestModelType;

class Cutter {
 public:
  explicit Cutter(const Realm& realm) : _realm(realm), _now(realm.GetNow()) {}

  bool HasCut = false;

  void Cut(Seconds& moment, Seconds length = 0) {
    const Seconds latest = _now + length;
    HasCut = HasCut || moment > latest;
    moment = std::min(moment, latest);
  }

  /// Something that was said or sent. Records share these with their copies.
  void Cut(Dic& told) {
    told = told->Clone();
    for (const Dic& part : {told, GetDic(*told, "message_info")}) {
      for (const char* key : {"ts", "Ts", "time", "requested_at", "join_ts"}) {
        Seconds moment = part->Get<Seconds>(key);
        if (moment <= _now) continue;
        Cut(moment);
        part->SetValue(key, moment);
      }
    }
  }
  void Cut(std::vector<Dic>& told) {
    for (Dic& entry : told) Cut(entry);
  }

  void Cut(SlotChest& chest) { Cut(chest.ReadyAt, chest.OpenTime); }
  void Cut(FreeChest& chest, const ChestModel* model) {
    Cut(chest.ReadyAt, model ? model->CoolDown : 0);
    Cut(chest.OpenedAt);
  }

  void Cut(Player& player) {
    const auto& chests = _realm.Tables.Game.GetChests();
    Treasury& treasury = player.Treasury;
    for (SlotChest& chest : treasury.Slots) Cut(chest);
    for (OpenedChest& opened : treasury.Opened) {
      Cut(opened.Chest);
      Cut(opened.Free, chests.FindByNameId(opened.Chest.NameId));
    }
    Cut(treasury.Mystery, FindBy(chests, &ChestModel::ChestType, ChestType::Mystery));
    Cut(treasury.Dragon, FindBy(chests, &ChestModel::ChestType, ChestType::Dragon));

    Giving& giving = player.Giving;
    Cut(giving.NextCardRequest, Donations::GetCoolDown(_realm, player, 1));
    Cut(giving.NextManaRequest, Donations::GetCoolDown(_realm, player, 0));
    Cut(giving.WeightResetsAt, Donations::GetWeightTime(_realm));
    for (Donation& donation : giving.Inbox) Cut(donation.Time);
    for (Gift& gift : player.Gifts) Cut(gift.CreatedAt);
    for (Gift& gift : player.TakenGifts) Cut(gift.CreatedAt);
    Cut(player.BannedUntil, _realm.Tables.Numbers.BanTime);
    Cut(player.OfflineBattleLeftAt);
    Cut(player.Reports);
    for (Letter& letter : player.Letters) Cut(letter.Params);
  }

  void Cut(Alliance& alliance) {
    Cut(alliance.ChestEnd, _realm.Tables.GetAllianceSetting("alliance_chest_time"));
    Cut(alliance.FoundedAt);
    for (Member& member : alliance.Members) Cut(member.JoinedAt);
    for (Candidate& candidate : alliance.Candidates) Cut(candidate.AppliedAt);
    for (Request& request : alliance.Requests) {
      Cut(request.MadeAt);
      Cut(request.AnsweredAt);
    }
    Cut(alliance.History);
  }

  void Cut(Commons& commons) {
    Cut(commons.SeasonEnd, _realm.Tables.Numbers.SeasonLength);
    Cut(commons.History);
  }

  void Cut(Replay& replay) { Cut(replay.Time); }

 private:
  const Realm& _realm;
  const Seconds _now;
};

template <class Record>
void SettleAll(const Realm& realm, Shelf<Record>& shelf) {
  for (const Record& record : shelf.GetAll()) {
    Record settled = record;
    Cutter cutter(realm);
    cutter.Cut(settled);
    if (cutter.HasCut) shelf.Edit(record) = std::move(settled);
  }
}

}  // namespace

void Settle(Realm& realm) {
  SettleAll(realm, realm.Books.Players);
  SettleAll(realm, realm.Books.Alliances);
  SettleAll(realm, realm.Books.Replays);

  Commons commons = realm.Books.GetCommons();
  Cutter cutter(realm);
  cutter.Cut(commons);
  if (cutter.HasCut) realm.Books.EditCommons() = std::move(commons);
}

}  // namespace Server::Waits

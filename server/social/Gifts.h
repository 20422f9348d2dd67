#pragma once

#include "server/Realm.h"

/// The gifts that a member finds in the alliance's screen: for the others' progress, and what all have
/// earned.
namespace Server::Gifts {

inline constexpr char kChest[] = "alliance_chest";
inline constexpr char kMilestone[] = "alliance_tournament_milestone";

void AddRoutes(Routes& routes);

/// Gives the other members of the player's alliance, if there is one, the gift of that type. `details` say
/// what it is for.
void Share(Realm& realm, const Player& player, std::string_view type, const Dic& details = MakeDic());

/// Puts a gift that waits until it is claimed into a member's inbox. `params` get the type's texts and icon.
void Award(Realm& realm, const Player& player, std::string_view type, const Dic& params);

/// Takes the list of received gifts out of the game that the client saves.
void Confirm(Realm& realm, const Player& player, AttrDic& game);
/// For a login: the client ended before it saved what the gifts brought that it didn't confirm.
void PutBackUnconfirmed(Realm& realm, const Player& player);

/// An element of a gift's "rewards": gold, gems or a chest's name.
Dic DescribeReward(std::string_view resource, int amount);

}  // namespace Server::Gifts

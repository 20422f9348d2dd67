#pragma once

/// The lessons that the player's state asks for, by the ids under which it notes that they are done.
namespace KT::Model::User::LessonIds {

/// Stands for all lessons of the main tutorial.
inline constexpr int kMain = 1;
inline constexpr int kJoinAlliance = 1100, kAllianceChest = 1200, kAllianceChat = 1300;

}  // namespace KT::Model::User::LessonIds

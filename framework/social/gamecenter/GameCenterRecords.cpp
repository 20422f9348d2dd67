/*
 * Builds the one-line texts that describe the Game Center records, for people to read and not to
 * be parsed back. A user's text includes that of its verification.
 */
#include "framework/social/gamecenter/GameCenterRecords.h"

#include "engine/core/Enums.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Social {

using Utils::Format;

std::string GameCenterUserVerification::ToString() const {
  // Signature and Salt share argument 1, the word "bytes", so the binary data stays out of the
  // text; Time is argument 2.
  return Format("[GameCenterUserVerification: Url={0}, Signature={1}, Salt={1}, Time={2}]", Url, "bytes",
                Time);
}

std::string GameCenterUser::ToString() const {
  return Format("[GameCenterUser: UserId={0}, Alias={1}, DisplayName={2}, Age={3}, Verification={4}]", UserId,
                Alias, DisplayName, Engine::GetEnumName(Age), Verification);
}

std::string GameCenterScore::ToString() const {
  return Format("[GameCenterScore: Category={0}, Value={1}]", Category, Value);
}

std::string GameCenterAchievement::ToString() const {
  return Format(
      "[GameCenterAchievement: Id={0}, Percent={1}, Points={2}, Hidden={3}, Title={4}, "
      "AchievedDescription={5}, "
      "IsUnlocked={6}]",
      Id, Percent, Points, Hidden, Title, AchievedDescription, IsUnlocked());
}

}  // namespace Quarrow::Social

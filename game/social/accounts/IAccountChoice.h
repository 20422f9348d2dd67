#pragma once

namespace KT {

/// Waits for the player to choose between the game on this device and the one of an account that was linked.
/// Without a question under way, the answers do nothing.
struct IAccountChoice {
  virtual ~IAccountChoice() = default;
  /// The game of the linked account.
  virtual void ChangeAccount() = 0;
  /// The one on this device.
  virtual void KeepAccount() = 0;
  /// In place of an answer.
  virtual void LogoutSocialAccounts() = 0;
  /// The question won't come again in this run, and the map may go on.
  virtual void SetIsShownSwitchAccount(bool value) = 0;
};

}  // namespace KT

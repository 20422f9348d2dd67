#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Engine {

/// Plays the store of the phone: it sells what the client asks for, and costs nothing. A purchase that the
/// client never finished is reported again in the next run.
struct Store {
  static Store& Get();

  enum class Outcome : int { Bought, Failed, Cancelled };
  struct Product {
    std::string Title;
    /// In millionths.
    std::int64_t Price = 990000;
  };

  /// Read when the client sets the store up.
  bool IsOpen = true;
  /// How purchases end.
  Outcome Next = Outcome::Bought;
  /// By their ids; one that isn't here is sold all the same.
  std::map<std::string, Product> Products;
  /// Stands behind each price, so that players see there that nobody pays.
  std::string Currency = "USD (demo)";

  /// The order that the client finishes next. The plugin is only told the product, and two players of one
  /// phone may have paid for the same.
  std::string Confirmed;

  /// Bought and not finished, the oldest first.
  std::vector<std::string> GetUnfinished() const;
};

/// Plays the notifications of the phone.
struct Notifications {
  static Notifications& Get();

  struct Notification {
    std::int64_t Seconds = 0;
    std::string Title;
    std::string Message;
  };
  /// Not shown yet, in the order of scheduling.
  std::vector<Notification> Pending;
  /// What the client is told once it has registered; while both are empty it keeps asking.
  std::string Token;
  std::string TokenError = "This device receives no messages";
  bool IsRegistered = false;
};

}  // namespace Engine

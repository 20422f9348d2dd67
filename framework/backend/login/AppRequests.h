#pragma once

#include <string>
#include <vector>

#include "framework/backend/login/ILink.h"

namespace Quarrow::Login {

class QuarrowLogin;

/// Invitations and gifts between players. The backend keeps them; the links tell the recipients.
class AppRequests final : public Engine::Watched {
 public:
  explicit AppRequests(QuarrowLogin& login) : _login(login) {}

  /// To 300 people at the most; the backend refuses more.
  void SendAppRequest(const AppRequest& appRequest, Base::ErrorDelegate cbk = {});
  void GetReceivedAppRequests(AppRequestDelegate cbk);
  void DeleteAppRequest(const std::vector<std::string>& ids, Base::ErrorDelegate cbk = {});

 private:
  /// One link after the other, from the one at `index`, until one fails.
  void NotifyRecipients(const AppRequest& appRequest, std::size_t index, const Base::ErrorDelegate& cbk);

  QuarrowLogin& _login;
};

}  // namespace Quarrow::Login

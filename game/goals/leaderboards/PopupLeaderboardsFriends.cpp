#include "framework/attributes/AttrList.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/social/facebook/IFacebook.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/goals/leaderboards/PopupLeaderboardsViewController.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/player/progress/FacebookIncentive.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendQuery.h"
#include "game/social/accounts/SocialManager.h"
#include "game/utils/texts/Localize.h"

// The friends' ranking, and the accounts that it is made from.
namespace KT::Common::UI::Popups::Controllers {
namespace {

using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;
using Quarrow::Base::Error;

constexpr int kDefaultFriends = 100;

bool IsFacebookConnected() {
  const auto facebook = ServiceLocator::GetFacebook();
  return facebook && facebook->IsConnected();
}

bool IsGooglePlayConnected() {
  return ServiceLocator::GetSocialManager()->IsConnectedToSocial();
}

/// The ids of so many friends at most, by network.
std::shared_ptr<AttrDic> CollectFriends(int limit) {
  auto friends = Make<AttrDic>();
  int count = 0;
  if (IsFacebookConnected()) {
    const auto ids = Make<AttrList>();
    for (const auto& user : ServiceLocator::GetFacebook()->GetFriends()) {
      if (user.UsesApp && count < limit && ids->AddValue(user.UserId)) count++;
    }
    if (ids->GetCount() > 0) friends->Set("fb", ids);
  }
  if (IsGooglePlayConnected()) {
    const auto account = ServiceLocator::GetSocialManager();
    const auto ids = Make<AttrList>();
    for (const auto& user : account->GetGooglePlayFriends()) {
      if (count < limit && ids->AddValue(user.UserId)) count++;
    }
    ids->AddValue(account->GetUserId());
    friends->Set("gp", ids);
  }
  return friends;
}

}  // namespace

void PopupLeaderboardsViewController::OnFriendsTabTouch() {
  UpdateFriendsTabVisibility();
  const auto facebook = ServiceLocator::GetFacebook();
  if (IsFacebookConnected() && !facebook->HasInitializedFriends()) {
    facebook->RefreshFriends({_showing.get(), [this](const Error&) { RequestFriendsLeaderboard(); }});
  } else if (IsGooglePlayConnected() || (IsFacebookConnected() && !_friendsRequest)) {
    // The games account may know new friends each time.
    RequestFriendsLeaderboard();
  }
}

void PopupLeaderboardsViewController::RequestFriendsLeaderboard() {
  _friendsRequest = nullptr;
  if (!IsFacebookConnected() && !IsGooglePlayConnected()) return _presenter->ShowFriends({});
  _friendsRequest = std::make_unique<Watched>();
  auto request = BackendQuery::Make("query/social_leaderboard");
  const auto friends =
      CollectFriends(_gameData->GetGlobals().GetInt("FriendsPerLeaderboardPetition", kDefaultFriends));
  if (friends->GetCount() > 0) request.AddQueryParam("friends", friends);
  const auto onAnswer = [this](const Answer& answer) {
    _presenter->ShowFriends(Leaderboards::Leaderboard::ReadRanking(*answer));
  };
  Send(std::move(request), *_friendsRequest, {this, onAnswer});
}

void PopupLeaderboardsViewController::UpdateFriendsTabVisibility() {
  // A log-in may end after the popup has closed.
  if (!_showing) return;
  _presenter->SetAccounts({.IsFacebookEnabled = _gameData->GetGlobals().GetBool("FacebookEnabled", true) &&
                                                ServiceLocator::GetFacebook(),
                           .IsFacebookConnected = IsFacebookConnected(),
                           .IsGooglePlayConnected = IsGooglePlayConnected(),
                           .IsIncentiveApplied = _userData->IsFBIncentiveApplied()});
}

void PopupLeaderboardsViewController::OnFacebookButtonTouch() {
  const auto facebook = ServiceLocator::GetFacebook();
  if (!facebook->IsConnected() && !facebook->IsConnecting())
    facebook->Login({this, &PopupLeaderboardsViewController::OnFacebookLogin}, true);
}

void PopupLeaderboardsViewController::OnFacebookLogin(const Error& err) {
  if (err.HasError()) {
    if (err.Code != Quarrow::Social::FacebookErrors::DialogCancelled)
      Notify(Localize("HUD_LEADERBOARDS_CONNECT_FAILED_KEY"));
    return UpdateFriendsTabVisibility();
  }
  FacebookIncentive::Claim();
  Raise(Events::FacebookLinkEvent());
  if (_showing) OnFriendsTabTouch();
}

void PopupLeaderboardsViewController::OnGooglePlayButtonTouch() {
  const auto account = ServiceLocator::GetSocialManager();
  const Quarrow::Base::ErrorDelegate onChange{_showing.get(),
                                              [this](const Error& err) { OnGooglePlayStateChanged(err); }};
  if (account->IsConnectedToSocial()) {
    account->LogoutGooglePlay(onChange);
  } else {
    account->LoginGooglePlay(onChange);
  }
}

void PopupLeaderboardsViewController::OnGooglePlayStateChanged(const Error& err) {
  if (err.HasError()) return Notify(Localize("HUD_LEADERBOARDS_CONNECT_FAILED_KEY"));
  RequestFriendsLeaderboard();
  UpdateFriendsTabVisibility();
}

}  // namespace KT::Common::UI::Popups::Controllers

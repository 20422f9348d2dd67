#pragma once

#include <boost/describe.hpp>

namespace Quarrow::Login {

/// What failed. The numbers stand in signatures and tracked events, and never change.
enum class ErrorType : int {
  LoginMaxRetries = 0,
  Upgrade = 1,
  Login = 3,
  UserParse = 4,
  LinkLogin = 5,
  Link = 6,
  LinkParse = 7,
  Friends = 8,
  InvalidSession = 9,
  InvalidLinkData = 10,
  InvalidPrivilegeToken = 11,
  AlreadyLinked = 12,
  LinkConfirm = 13,
  LinkConfirmParse = 14,
  Connection = 15,
  AppRequest = 16,
  ReceiveAppRequests = 17,
  UsersParse = 18,
  Users = 19,
  MaintenanceMode = 20,
  InvalidProviderToken = 21,
  InvalidSecurityToken = 22,
  GameDataParse = 23,
};
BOOST_DESCRIBE_ENUM(ErrorType, LoginMaxRetries, Upgrade, Login, UserParse, LinkLogin, Link, LinkParse,
                    Friends, InvalidSession, InvalidLinkData, InvalidPrivilegeToken, AlreadyLinked,
                    LinkConfirm, LinkConfirmParse, Connection, AppRequest, ReceiveAppRequests, UsersParse,
                    Users, MaintenanceMode, InvalidProviderToken, InvalidSecurityToken, GameDataParse)

inline namespace ErrorTypeExtensions {

constexpr bool IsLinkError(ErrorType type) {
  return type == ErrorType::LinkLogin || type == ErrorType::Link || type == ErrorType::LinkParse ||
         type == ErrorType::LinkConfirm || type == ErrorType::LinkConfirmParse;
}

}  // namespace ErrorTypeExtensions
}  // namespace Quarrow::Login

#pragma once

#include <boost/describe.hpp>

namespace Quarrow::Connection {

/// Times are in seconds.
struct ConnectionManagerConfig {
  float PingInterval = 10;
  float ReconnectInterval = 1;
  int RPCRetries = 1;
  /// For each attempt.
  float RPCTimeout = 1;
};
BOOST_DESCRIBE_STRUCT(ConnectionManagerConfig, (), (PingInterval, ReconnectInterval, RPCRetries, RPCTimeout))

}  // namespace Quarrow::Connection

#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Testing {

/// A WebSocket server on a free port of this machine, which does nothing between two calls of `Poll`. Its
/// connections count from 0.
class WebSocketServer {
 public:
  /// With a file, it speaks TLS as "localhost", and writes the certificate that it signed itself there.
  explicit WebSocketServer(const std::filesystem::path& certificate = {});
  ~WebSocketServer();

  std::function<void(int connection, const std::string& message)> OnMessage;
  /// Of each connection, the path with its query and the protocols that it offered.
  std::vector<std::string> Requests;

  int GetPort() const;
  std::string GetUrl() const;
  void Poll();
  void Send(int connection, const std::string& message);
  /// Bytes as they are, whether or not they make a frame.
  void SendRaw(int connection, const std::string& bytes);
  /// After what was sent, and with a closing frame.
  void Close(int connection);
  /// At once, and without a word.
  void Drop(int connection);

 private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
};

}  // namespace Testing

#include "tests/walks/runner/Channel.h"

#include <sys/socket.h>
#include <unistd.h>

namespace Walks {
namespace {

struct Head {
  Message::Kind Is;
  double Seconds;
  std::size_t Length;
};

bool ReceiveAll(int socket, void* into, std::size_t length) {
  return length == 0 || recv(socket, into, length, MSG_WAITALL) == static_cast<ssize_t>(length);
}

}  // namespace

Channel::~Channel() {
  close(_socket);
}

void Channel::Send(const Message& message) const {
  const Head head{message.Is, message.Seconds, message.Text.size()};
  const std::string bytes = std::string(reinterpret_cast<const char*>(&head), sizeof head) + message.Text;
  // When the other process has ended, the next `Receive` says so.
  send(_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

std::optional<Message> Channel::Receive() const {
  Head head{};
  if (!ReceiveAll(_socket, &head, sizeof head)) return std::nullopt;
  Message message{head.Is, head.Seconds, std::string(head.Length, 0)};
  if (!ReceiveAll(_socket, message.Text.data(), head.Length)) return std::nullopt;
  return message;
}

}  // namespace Walks

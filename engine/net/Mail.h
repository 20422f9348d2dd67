#pragma once

#include <string>
#include <vector>

namespace Engine {

/// Who sends mail, and through which server. It must offer TLS, and its certificate is checked.
struct MailAccount {
  std::string Host;
  int Port = 587;
  /// Also the name by which it logs in.
  std::string Address;
  std::string Password;
  int TimeoutMilliseconds = 10000;
};

/// A text with one text file attached, all in UTF-8.
struct Mail {
  std::vector<std::string> Recipients;
  std::string Subject;
  std::string Body;
  std::string AttachmentName;
  std::string Attachment;
};

/// As it travels. Line breaks are taken out of all that goes into a header.
std::string ComposeMail(const std::string& sender, const Mail& mail);
/// Blocks until the server has answered. Throws `std::runtime_error` where it hasn't taken the mail.
void SendMail(const MailAccount& account, const Mail& mail);

}  // namespace Engine

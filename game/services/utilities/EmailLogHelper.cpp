#include "game/services/utilities/EmailLogHelper.h"

#include <sstream>

namespace KT::Utils::EmailLogHelper {

Engine::Mail ComposeResults(const std::string& recipient, const std::string& attachmentContent,
                            const std::string& subject, const std::string& body,
                            const std::string& attachmentFilename) {
  Engine::Mail mail{.Recipients = {},
                    .Subject = subject.empty() ? "TEST" : subject,
                    .Body = body.empty() ? "Find actual contents attached" : body,
                    .AttachmentName = attachmentFilename.empty() ? "Content.txt" : attachmentFilename,
                    .Attachment = attachmentContent + "\n"};
  std::istringstream list(recipient);
  for (std::string address; std::getline(list >> std::ws, address, ',');) mail.Recipients.push_back(address);
  return mail;
}

}  // namespace KT::Utils::EmailLogHelper

#pragma once

#include "engine/net/Mail.h"

/// Mails a log, such as the results of a run of battles.
namespace KT::Utils::EmailLogHelper {

/// Whoever runs the tests sets host, address and password; the game has none of its own.
inline Engine::MailAccount Sender;

/// Recipients are separated by commas. Empty texts give way to the usual ones.
Engine::Mail ComposeResults(const std::string& recipient, const std::string& attachmentContent,
                            const std::string& subject = {}, const std::string& body = {},
                            const std::string& attachmentFilename = {});

/// Blocks, and throws where the mail wasn't taken.
inline void SendResultsByEmail(const std::string& recipient, const std::string& attachmentContent,
                               const std::string& subject = {}, const std::string& body = {},
                               const std::string& attachmentFilename = {}) {
  Engine::SendMail(Sender, ComposeResults(recipient, attachmentContent, subject, body, attachmentFilename));
}

}  // namespace KT::Utils::EmailLogHelper

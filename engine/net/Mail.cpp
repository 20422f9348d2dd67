#include "engine/net/Mail.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/core/Base64.h"

namespace Engine {
namespace {

// The dash keeps it from occurring in encoded content.
const std::string kBoundary = "next-part";

std::string ToOneLine(std::string text) {
  std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n' || letter == '\0'; });
  return text;
}

std::string ToHeaderText(const std::string& text) {
  const std::string line = ToOneLine(text);
  const bool isPlain =
      std::ranges::all_of(line, [](unsigned char c) { return c < 128 && c != '"' && c != '\\'; });
  return isPlain ? line : "=?utf-8?B?" + ToBase64(line) + "?=";
}

std::string ComposePart(const std::string& headers, const std::string& content) {
  constexpr std::size_t kLineLength = 76;
  std::string part = "--" + kBoundary + "\r\nContent-Type: text/plain; charset=utf-8\r\n" + headers +
                     "Content-Transfer-Encoding: base64\r\n\r\n";
  const std::string encoded = ToBase64(content);
  for (std::size_t from = 0; from < encoded.size(); from += kLineLength)
    part += encoded.substr(from, kLineLength) + "\r\n";
  return part;
}

std::size_t Upload(char* bytes, std::size_t, std::size_t room, void* remaining) {
  std::string_view& rest = *static_cast<std::string_view*>(remaining);
  const std::size_t count = rest.copy(bytes, room);
  rest.remove_prefix(count);
  return count;
}

}  // namespace

std::string ComposeMail(const std::string& sender, const Mail& mail) {
  std::string recipients;
  for (const std::string& recipient : mail.Recipients)
    recipients += (recipients.empty() ? "" : ", ") + recipient;
  return "From: " + ToOneLine(sender) + "\r\nTo: " + ToOneLine(recipients) +
         "\r\nSubject: " + ToHeaderText(mail.Subject) +
         "\r\nMIME-Version: 1.0\r\nContent-Type: multipart/mixed; boundary=" + kBoundary + "\r\n\r\n" +
         ComposePart({}, mail.Body) +
         ComposePart(
             "Content-Disposition: attachment; filename=\"" + ToHeaderText(mail.AttachmentName) + "\"\r\n",
             mail.Attachment) +
         "--" + kBoundary + "--\r\n";
}

void SendMail(const MailAccount& account, const Mail& mail) {
  const std::string message = ComposeMail(account.Address, mail);
  std::string_view remaining = message;
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> recipients(nullptr, &curl_slist_free_all);
  for (const std::string& recipient : mail.Recipients)
    recipients.reset(curl_slist_append(recipients.release(), ToOneLine(recipient).c_str()));

  const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy(curl_easy_init(), &curl_easy_cleanup);
  const auto set = [&easy](CURLoption option, auto value) { curl_easy_setopt(easy.get(), option, value); };
  set(CURLOPT_URL, ("smtp://" + account.Host + ":" + std::to_string(account.Port)).c_str());
  set(CURLOPT_USE_SSL, static_cast<long>(CURLUSESSL_ALL));
  set(CURLOPT_USERNAME, account.Address.c_str());
  set(CURLOPT_PASSWORD, account.Password.c_str());
  set(CURLOPT_TIMEOUT_MS, static_cast<long>(account.TimeoutMilliseconds));
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_MAIL_FROM, ToOneLine(account.Address).c_str());
  set(CURLOPT_MAIL_RCPT, recipients.get());
  set(CURLOPT_UPLOAD, 1L);
  set(CURLOPT_READFUNCTION, &Upload);
  set(CURLOPT_READDATA, &remaining);
  if (const CURLcode code = curl_easy_perform(easy.get()); code != CURLE_OK)
    throw std::runtime_error(std::string("The mail wasn't sent: ") + curl_easy_strerror(code));
}

}  // namespace Engine

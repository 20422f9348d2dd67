#include "server/http/Statics.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "server/base/Basics.h"
#include "server/base/Secrets.h"

namespace Server::Statics {
namespace {

constexpr std::size_t kEtagLength = 16;

std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts(1);
  for (const char letter : text) {
    if (letter == separator) {
      parts.emplace_back();
    } else {
      parts.back() += letter;
    }
  }
  return parts;
}

/// The name of one file or folder, which leads nowhere else.
const std::string& CheckName(const std::string& name) {
  const auto isPlain = [](unsigned char letter) {
    return std::isalnum(letter) || letter == '_' || letter == '-' || letter == '.';
  };
  Demand(!name.empty() && !name.starts_with('.') && std::ranges::all_of(name, isPlain), Refusal::kUnknown,
         "There is no such file.");
  return name;
}

/// The shipped texts as they are now.
WebResponse GetTranslation(const std::filesystem::path& assets, const WebRequest& request) {
  // project_platform_language_environment_key.json
  const std::vector<std::string> words = Split(Split(request.Path, '/').back(), '_');
  Demand(words.size() >= 5, Refusal::kUnknown, "There is no such file.");
  auto texts = Engine::ReadFile(assets / "texts" / (CheckName(words[2]) + ".json"));
  Demand(texts.has_value(), Refusal::kUnknown, "There are no texts in this language.");

  WebResponse response{.Body = std::move(*texts)};
  response.Etag = '"' + Secrets::Digest(response.Body).substr(0, kEtagLength) + '"';
  return request.IfNoneMatch == response.Etag ? WebResponse{.Status = 304, .Etag = response.Etag} : response;
}

/// There is one version of each bundle: the one that the configuration names.
WebResponse GetBundle(const std::filesystem::path& assets, const WebRequest& request) {
  // /platform/client/version/name.assetBundle
  const std::vector<std::string> parts = Split(request.Path, '/');
  Demand(parts.size() == 5, Refusal::kUnknown, "There is no such file.");
  auto bundle = Engine::ReadFile(assets / CheckName(parts[1]) / CheckName(parts[4]));
  Demand(bundle.has_value(), Refusal::kUnknown, "There is no such file.");
  return {.Body = std::move(*bundle), .ContentType = "application/octet-stream"};
}

}  // namespace

std::optional<WebResponse> Answer(const std::filesystem::path& assets, const WebRequest& request) {
  if (request.Method != "GET") return std::nullopt;
  if (request.Path.starts_with("/deploy/")) return GetTranslation(assets, request);
  if (request.Path.ends_with(".assetBundle")) return GetBundle(assets, request);
  return std::nullopt;
}

}  // namespace Server::Statics

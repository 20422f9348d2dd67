#include "server/http/Statics.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "server/base/Basics.h"
#include "server/base/Secrets.h"

namespace Server::Statics {
namespace {

constexpr std::size_t kEtagLength = 16;

/// The name of one file or folder, which leads nowhere else.
const std::string& CheckName(const std::string& name) {
  const auto isPlain = [](unsigned char letter) {
    return std::isalnum(letter) || letter == '_' || letter == '-' || letter == '.';
  };
  Demand(!name.empty() && !name.starts_with('.') && std::ranges::all_of(name, isPlain), Refusal::kUnknown,
         "There is no such file.");
  return name;
}

std::string MakeEtag(const std::string& content) {
  return '"' + Secrets::Digest(content).substr(0, kEtagLength) + '"';
}

/// The shipped texts as they are now.
WebResponse GetTranslation(const std::filesystem::path& assets, const WebRequest& request) {
  // project_platform_language_environment_key.json
  const std::vector<std::string> words = Engine::Split(Engine::Split(request.Path, '/').back(), '_');
  Demand(words.size() >= 5, Refusal::kUnknown, "There is no such file.");
  auto texts = Engine::ReadFile(assets / "texts" / (CheckName(words[2]) + ".json"));
  Demand(texts.has_value(), Refusal::kUnknown, "There are no texts in this language.");

  WebResponse response{.Body = std::move(*texts)};
  response.Etag = MakeEtag(response.Body);
  return request.IfNoneMatch == response.Etag ? WebResponse{.Status = 304, .Etag = response.Etag} : response;
}

/// The end of the content for whoever has its beginning, and otherwise all of it.
void AnswerRange(const WebRequest& request, WebResponse& response) {
  constexpr std::string_view kBytes = "bytes=";
  const std::string_view range = request.Range;
  if (!range.starts_with(kBytes) || !range.ends_with('-') || request.IfRange != response.Etag) return;
  std::size_t start = 0;
  const char* end = range.data() + range.size() - 1;
  const std::size_t size = response.Body.size();
  if (std::from_chars(range.data() + kBytes.size(), end, start).ptr != end || start >= size) return;
  response.Status = 206;
  response.ContentRange =
      "bytes " + std::to_string(start) + "-" + std::to_string(size - 1) + "/" + std::to_string(size);
  response.Body.erase(0, start);
}

/// There is one version of each bundle: the one that the configuration names.
WebResponse GetBundle(const std::filesystem::path& assets, const WebRequest& request) {
  // /platform/client/version/name.assetBundle
  const std::vector<std::string> parts = Engine::Split(request.Path, '/');
  Demand(parts.size() == 5, Refusal::kUnknown, "There is no such file.");
  auto bundle = Engine::ReadFile(assets / CheckName(parts[1]) / CheckName(parts[4]));
  Demand(bundle.has_value(), Refusal::kUnknown, "There is no such file.");
  WebResponse response{.Body = std::move(*bundle), .ContentType = "application/octet-stream"};
  response.Etag = MakeEtag(response.Body);
  AnswerRange(request, response);
  return response;
}

}  // namespace

std::optional<WebResponse> Answer(const std::filesystem::path& assets, const WebRequest& request) {
  if (request.Method != "GET") return std::nullopt;
  if (request.Path.starts_with("/deploy/")) return GetTranslation(assets, request);
  if (request.Path.ends_with(".assetBundle")) return GetBundle(assets, request);
  return std::nullopt;
}

}  // namespace Server::Statics

#include "engine/ui/text/Localize.h"

#include "engine/scene/World.h"
#include "engine/ui/text/Label.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Localize>("Localize"); });

struct Texts {
  std::vector<std::string> Languages;                               // the current one first
  std::map<std::string, std::map<std::string, std::string>> Texts;  // by language and key
};

Texts& GetTexts() {
  static Texts table;
  return table;
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator, std::size_t most) {
  std::vector<std::string_view> parts;
  for (std::size_t end; parts.size() + 1 < most && (end = text.find(separator)) != std::string_view::npos;) {
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  parts.push_back(text);
  return parts;
}

std::string Unescape(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); i++) {
    const char next = text[i] == '\\' && i + 1 < text.size() ? text[i + 1] : '\0';
    if (next == 'n' || next == 't') {
      plain += next == 'n' ? '\n' : '\t';
      i++;
    } else {
      plain += text[i];
    }
  }
  return plain;
}

void RefreshAll() {
  for (Localize* label : FindAll<Localize>()) {
    if (label->IsRunning()) label->Refresh();
  }
}

/// What to write in the place of each text that has changed since; nothing where two keys had the same text
/// and now differ.
std::map<std::string, std::optional<std::string>> FindChanges(const Texts& before) {
  std::map<std::string, std::optional<std::string>> changes;
  const Texts& now = GetTexts();
  if (now.Languages.empty()) return changes;
  static const std::map<std::string, std::string> none;
  const auto find = [](const Texts& table) -> const auto& {
    const auto texts =
        table.Languages.empty() ? table.Texts.end() : table.Texts.find(table.Languages.front());
    return texts == table.Texts.end() ? none : texts->second;
  };
  for (const auto& [key, text] : find(now)) {
    const auto old = find(before).find(key);
    const auto [change, isNew] = changes.emplace(old == find(before).end() ? key : old->second, text);
    if (!isNew && change->second != text) change->second.reset();
  }
  std::erase_if(changes, [](const auto& change) { return !change.second || change.first == *change.second; });
  return changes;
}

/// Screens have written texts into labels of their own, which follow the table too. What people have written
/// stays.
void RewriteLabels(const Texts& before) {
  const auto changes = FindChanges(before);
  if (changes.empty()) return;
  for (Label* label : FindAll<Label>()) {
    const auto change = label->ReadsTags() ? changes.find(label->GetText()) : changes.end();
    if (change != changes.end()) label->SetText(*change->second);
  }
}

}  // namespace

void TextTable::Load(std::string_view csv) {
  Texts table;
  std::vector<std::string> columns;
  for (std::string_view line : Split(csv, "\n", csv.size() + 1)) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (columns.empty()) {
      for (const std::string_view name : Split(line, ",", line.size() + 1)) columns.emplace_back(name);
      table.Languages.assign(columns.begin() + 1, columns.end());
      continue;
    }
    const std::size_t begin = line.find(",\"");
    const std::size_t end = line.rfind('"');
    if (begin == std::string_view::npos || end < begin + 2 || table.Languages.empty()) continue;
    const std::string_view cells = line.substr(begin + 2, end - begin - 2);
    const std::vector<std::string_view> texts = Split(cells, "\",\"", table.Languages.size());
    for (std::size_t i = 0; i < texts.size(); i++) {
      table.Texts[table.Languages[i]].emplace(line.substr(0, begin), Unescape(texts[i]));
    }
  }
  const Texts before = std::exchange(GetTexts(), std::move(table));
  RefreshAll();
  RewriteLabels(before);
}

const std::vector<std::string>& TextTable::GetLanguages() {
  return GetTexts().Languages;
}

void TextTable::SetLanguage(const std::string& language) {
  std::vector<std::string>& languages = GetTexts().Languages;
  const auto found = std::find(languages.begin(), languages.end(), language);
  if (found == languages.end() || found == languages.begin()) return;
  std::rotate(languages.begin(), found, found + 1);
  RefreshAll();
}

std::string TextTable::Find(const std::string& key) {
  const Texts& table = GetTexts();
  if (table.Languages.empty()) return key;
  const auto texts = table.Texts.find(table.Languages.front());
  if (texts == table.Texts.end()) return key;
  const auto text = texts->second.find(key);
  return text == texts->second.end() ? key : text->second;
}

void Localize::SetKey(std::string key) {
  _key = std::move(key);
  _written.reset();
  Refresh();
}

void Localize::Refresh() {
  Label* label = Get<Label>();
  if (!label || (_written && *_written != label->GetText())) return;
  if (_key.empty()) _key = label->GetText();
  if (!_key.empty()) label->SetText(TextTable::Find(_key));
  if (_written) _written = label->GetText();
}

void Localize::YieldToOtherTexts() {
  if (const Label* label = Get<Label>()) _written = label->GetText();
}

}  // namespace Engine

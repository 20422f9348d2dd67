#include "game/goals/inbox/rows/InboxMessagePresenter.h"

#include "engine/core/Files.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "game/assets/AssetManager.h"
#include "game/assets/DownloadManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

using Quarrow::Attributes::AttrDic;

constexpr char kDefaultIcon[] = "ic-news-default_thumb";
constexpr int kSmallestFont = 12;
constexpr int kLargestFont = 48;

ENGINE_REGISTER([] { Engine::Register<InboxMessagePresenter>("KT.BuildMap.UI.InboxMessagePresenter"); });

/// The text of a key with its values, or else a plain text, which may be a key as well.
std::string ReadText(const AttrDic& params, const std::string& name) {
  if (!params.Has(name + "_Key")) return LocalizeIfKey(params.Get<std::string>(name));
  const auto record = params.Get(name + "_Key")->AsDic();
  const auto key = record->Get<std::string>("Key");
  std::vector<std::string> values = record->Get("Params")->AsList()->ToList<std::string>();
  for (std::string& value : values) value = Quarrow::Utils::Isolate(LocalizeIfKey(value));
  const std::string text = LocalizeIfKey(key);
  try {
    return Quarrow::Utils::Format(text, values);
  } catch (const Engine::FormatError&) {
    return text;
  }
}

/// Red, green and blue from 0 to 255.
std::optional<Color> ReadColor(const AttrDic& params, std::string_view name) {
  const auto parts = params.Get(name)->AsList();
  if (parts->GetCount() < 3) return std::nullopt;
  const auto read = [&](int index) { return std::clamp(parts->Get<float>(index) / 255, 0.f, 1.f); };
  return Color{read(0), read(1), read(2), 1};
}

void Customise(Label& label, const AttrDic& params, const std::string& name) {
  if (const auto outline = ReadColor(params, name + "StrokeColor"))
    label.SetEffect(Engine::TextEffect::Outline, *outline, label.GetEffectDistance());
  if (const int size = params.Get<int>(name + "FontSize"); size > 0)
    label.SetFontSize(std::clamp(size, kSmallestFont, kLargestFont));
}

}  // namespace

void InboxMessagePresenter::Init(const Message& message, bool isNew) {
  _msg = message;
  _titleLbl->SetText(ReadText(GetParams(), "Subject"));
  _descriptionLbl->SetText(ReadText(GetParams(), "Body"));
  _newBadge->SetIsActive(isNew);
  SetIcon();
  ApplyCustomisation();
  FitHeight();
}

void InboxMessagePresenter::ApplyCustomisation() {
  if (const auto color = ReadColor(GetParams(), "BackgroundColor")) Get<Widget>()->SetColor(*color);
  Customise(*_titleLbl, GetParams(), "Subject");
  Customise(*_descriptionLbl, GetParams(), "Body");
}

void InboxMessagePresenter::FitHeight() {
  auto& row = *Engine::Require(Get<Widget>());
  row.SetHeight(
      std::max({row.GetHeight(), _itemTex->GetHeight(), _heightAroundText + _descriptionLbl->GetHeight()}));
  // The list is laid out in this frame.
  for (Engine::Area* area : GetObject()->FindAllBelow<Engine::Area>()) area->UpdateAnchors();
}

void InboxMessagePresenter::ShowBlockGO(bool show) {
  SetActiveIfThere(_block, show);
}

void InboxMessagePresenter::SetIcon() {
  const auto icon = GetParams().Get<std::string>("Icon");
  if (icon.empty() || !Engine::IsSafePath(icon)) {
    AssetManager::GetInstance().DownloadThumbnail(_itemTex.Get(), kDefaultIcon, {}, true);
  } else {
    Run(ShowIcon(icon));
  }
}

/// One that isn't to be had gives way to the default.
Routine InboxMessagePresenter::ShowIcon(std::string name) {
  AssetManager& pictures = AssetManager::GetInstance();
  pictures.DownloadThumbnailWithoutVersioning(_itemTex.Get(), name, {}, true);
  co_yield DownloadManager::GetInstance().WaitDownload(name, false);
  if (!DownloadManager::GetInstance().GetWWW(name)) pictures.DownloadThumbnail(_itemTex.Get(), kDefaultIcon);
}

}  // namespace KT::BuildMap::UI

#include "game/popups/hints/PopupInfoViewPresenter.h"

#include "game/assets/AssetManager.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<PopupInfoViewPresenter>("KT.Common.UI.Popups.Presenters.PopupInfoViewPresenter");
});

}  // namespace

void PopupInfoViewPresenter::AwakeEngineMsg() {
  PopupViewPresenter::AwakeEngineMsg();
  ExitButtonClicked.Add({this, &PopupInfoViewPresenter::Close});
}

void PopupInfoViewPresenter::Show(const std::string& titleKey, std::vector<Hint> info,
                                  Callback<void()> endAnimationCallback) {
  if (info.empty()) throw Engine::ArgumentError("There are no hints to show.");
  Show(std::move(endAnimationCallback));
  SetTitleText(Localize(titleKey));
  _hints = std::move(info);
  ShowHint(0);
}

void PopupInfoViewPresenter::ShowHint(std::size_t index) {
  if (_hints.empty()) return;
  _currentHint = index % _hints.size();
  AssetManager& pictures = AssetManager::GetInstance();
  pictures.RemoveUITexture(_hintTex.Get());
  _hintTex->SetTexture(nullptr);
  _hintTex->SetAlpha(1);
  pictures.DownloadThumbnail(_hintTex.Get(), _hints[_currentHint].Thumbnail, {}, true);
  _hintLbl->SetText(Localize(_hints[_currentHint].CaptionKey));
  _paginationLbl->SetText(std::to_string(_currentHint + 1) + "/" + std::to_string(_hints.size()));
}

void PopupInfoViewPresenter::Close() {
  Hide({this, [this] { Engine::Destroy(GetObject()); }});
}

void PopupInfoViewPresenter::OnViewWillHide() {
  PopupViewPresenter::OnViewWillHide();
  AssetManager::GetInstance().RemoveUITexture(_hintTex.Get());
  _hintTex->SetAlpha(0);
  for (const Hint& hint : _hints) AssetManager::GetInstance().UnloadTexture({hint.Thumbnail});
}

}  // namespace KT::Common::UI::Popups::Presenters

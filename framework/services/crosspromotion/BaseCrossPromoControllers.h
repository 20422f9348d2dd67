#pragma once

#include "framework/gui/control/UIViewController.h"

/// What the views of a campaign do, whatever they look like: which operation each press calls, and which
/// event is sent when. Subclasses bring sizes and images.
namespace Quarrow::CrossPromotion {

class CrossPromotionManager;

/// The icon on the home screen.
class BaseCrossPromoButtonController : public Engine::Component {
 public:
  /// A copy of the template below `parent`, set up.
  static BaseCrossPromoButtonController* Create(CrossPromotionManager& crossManager,
                                                const Engine::SceneObject& prefab,
                                                Engine::SceneObject* parent, bool rescale);

  virtual void Init(CrossPromotionManager& crossManager, bool rescale);
  void OnPressButton();

 protected:
  Engine::Ref<CrossPromotionManager> _cpm;

  BOOST_DESCRIBE_CLASS(BaseCrossPromoButtonController, (), (OnPressButton), (), ())
};

class BaseCrossPromoPopupController : public GUIControl::UIViewController {
 public:
  virtual void Init(CrossPromotionManager& crossPromoManager, Engine::Callback<void()> closeCallback);
  /// The least space around the popup. It holds for every later popup too, whatever the screen.
  void SetMargins(int horizontal, int vertical);
  /// Shows that a click is being tracked.
  void SetActivityView(bool isActive);
  void OnClose();

 protected:
  virtual Engine::Vector2 GetScreenSize() const { return {}; }
  virtual Engine::Vector2 GetPopupSize() const { return {}; }
  virtual void SetPopupSize() {}
  virtual void CreateCells() {}

  Engine::Ref<Engine::SceneObject> _activityView;
  Engine::Ref<CrossPromotionManager> _cpm;
  float _minHorizontalMargin = 0;
  float _minVerticalMargin = 0;
  float _cellWidth = 0;
  float _cellHeight = 0;

 private:
  Engine::Callback<void()> _closeCallback;
  std::int64_t _timeOpened = 0;
  bool _isClosed = false;

  BOOST_DESCRIBE_CLASS(BaseCrossPromoPopupController, (UIViewController), (OnClose), (_activityView), ())
};

/// One banner of the popup.
class BaseCrossPromoCellController : public Engine::Component {
 public:
  virtual void InitCell(CrossPromotionManager& crossPromoManager,
                        BaseCrossPromoPopupController& popupController, int bannerId, int position);
  void OnClickBanner() { OnButtonPressed(); }
  void OnButtonPressed();
  virtual void SetBannerGrey() {}
  virtual void SetBannerWhite() {}

  void OnFrame() override;

 protected:
  /// In every frame: calls `SendVisibilityEvent` when enough of the banner shows.
  virtual void CheckVisibility() {}
  /// Only the first call counts.
  void SendVisibilityEvent();

  /// The ribbon of a new game.
  Engine::Ref<Engine::SceneObject> _newGameFlag;
  Engine::Ref<CrossPromotionManager> _cpm;
  Engine::Ref<BaseCrossPromoPopupController> _pc;
  int _bannerId = 0;
  int _position = 0;
  bool _selfGame = false;
  bool _isNew = false;

 private:
  bool _sentTrack = false;

  BOOST_DESCRIBE_CLASS(BaseCrossPromoCellController, (),
                       (OnClickBanner, OnButtonPressed, SetBannerGrey, SetBannerWhite), (_newGameFlag), ())
};

}  // namespace Quarrow::CrossPromotion

#pragma once

#include "engine/ui/text/Label.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// Keeps fingers off the screen while something is waited for.
class BlockingViewPresenter final : public BaseViewPresenter {
 public:
  const std::string& GetBlockingText() const { return _blockingLabel->GetText(); }
  void SetBlockingText(std::string text) { _blockingLabel->SetText(std::move(text)); }
  void OnFrame() override;

 private:
  Ref<Label> _blockingLabel;
  OptionalRef<Widget> _loadingIcon;

  BOOST_DESCRIBE_CLASS(BlockingViewPresenter, (BaseViewPresenter), (), (), (_blockingLabel, _loadingIcon))
};

/// Stands on a label, whose owner rewrites it at each tick.
class UpdatableLabelViewPresenter final : public BaseViewPresenter {
 public:
  using Tick = Callback<void(UpdatableLabelViewPresenter&)>;

  Label* GetLabel() const { return Get<Label>(); }
  void SetText(std::string text) { Engine::Require(GetLabel())->SetText(std::move(text)); }
  /// Ticks at once and then in scaled time, until the object is deactivated. A time of 0 or less only stops.
  void StartUpdating(float tickTime, Tick tickCallback);
  void StopUpdating();

 private:
  void AwakeEngineMsg() override;
  Routine KeepTicking(float tickTime, Tick tickCallback);

  int _run = 0;  // counts the stops

  BOOST_DESCRIBE_CLASS(UpdatableLabelViewPresenter, (BaseViewPresenter), (), (), ())
};

/// The kit's `ui/stars`.
class ThreeStarsViewPresenter final : public BaseViewPresenter {
 public:
  void SetStars(int num);

 private:
  std::vector<Ref<Widget>> _starsFilled;

  BOOST_DESCRIBE_CLASS(ThreeStarsViewPresenter, (BaseViewPresenter), (), (), (_starsFilled))
};

/// Shows the first few of the children that it has in its template.
class ChildListViewPresenter final : public BaseViewPresenter {
 public:
  void ShowNChilds(int value);

 private:
  void OnBuilt(const Engine::GivenFields& given) override;

  std::vector<Ref<SceneObject>> _childElements;

  BOOST_DESCRIBE_CLASS(ChildListViewPresenter, (BaseViewPresenter), (), (), (_childElements))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::BlockingViewPresenter;
using BuildMap::UI::Common::Presenters::ChildListViewPresenter;
using BuildMap::UI::Common::Presenters::ThreeStarsViewPresenter;
using BuildMap::UI::Common::Presenters::UpdatableLabelViewPresenter;
}  // namespace KT

#include "engine/particles/ParticleSystem.h"
#include "engine/render/Material.h"
#include "engine/resources/Assets.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/gui/animation/Animation.h"
#include "framework/gui/animation/EffectsGroup.h"
#include "framework/gui/animation/GUIAnimationUtility.h"
#include "framework/gui/animation/effects/GraphicEffects.h"
#include "framework/gui/animation/effects/PivotEffects.h"
#include "framework/gui/animation/effects/TriggerEffects.h"
#include "framework/gui/animation/support/AnimationUtilities.h"
#include "framework/gui/control/UIToolAnimation.h"
#include "framework/gui/control/UIViewControllerFactory.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Quarrow::GUIAnimation {
namespace {

using namespace Engine;
using enum AnimTimeMode;

struct Listener final : Component {
  void OnEvent(std::string text) { Heard(text); }
  Event<const std::string&> Heard;
  BOOST_DESCRIBE_CLASS(Listener, (), (OnEvent), (), ())
};

class TimelineTest : public InterfaceFixture, public Watched {
 protected:
  TimelineTest() {
    root->GetObject()->GetOrAdd<Panel>();
    timeline.SetEndTime(4, Global);
    animation.OnEndCallback = {this, [this] { heard += "end "; }};
    target.Add<Listener>()->Heard.Add({this, [this](const std::string& text) { heard += text + ' '; }});
  }
  template <class T>
  T& AddEffect(float start, float end, Group* group = nullptr) {
    T& effect = *(group ? *group : timeline).AddAnimationItem<T>();
    effect.SetTarget(&target);
    effect.SetOrCreateDefaultValues();
    effect.SetStartTime(start, Global);
    effect.SetEndTime(end, Global);
    return effect;
  }
  ScaleEffect& AddScale(float start, float end, float from, float to, Group* group = nullptr) {
    auto& effect = AddEffect<ScaleEffect>(start, end, group);
    effect.SetStartValue({from, 1, 1});
    effect.SetEndValue({to, 1, 1});
    return effect;
  }
  float ScaleAfter(double seconds) {
    RunFrames(1, seconds);
    return target.GetTransform().GetLocalScale().X;
  }

  std::string heard;
  Picture& picture = *Add<Picture>("target", {}, 100, 100);
  SceneObject& target = *picture.GetObject();
  Animation& animation = *Create("animation", root->GetObject())->Add<Animation>();
  Group& timeline = *animation.SetRootAnimationItem<Group>();
};

TEST_F(TimelineTest, BlendsWithinNestedWindowsAndArrivesAfterALongFrame) {
  Group& group = *timeline.AddAnimationItem<Group>("Late");
  group.SetStartTime(0.5f, Local);
  AddScale(2, 3, 20, 30, &group);
  AddScale(0.5f, 1.5f, 0, 10);
  EXPECT_EQ(group.GetAnimItems().at(0)->GetEndTime(Local), 0.5f);
  animation.SetEndDelayTime(0.5f);

  animation.Play();
  EXPECT_EQ(ScaleAfter(0.25), 0) << "the start value of the earliest effect";
  EXPECT_NEAR(ScaleAfter(0.5), 2.5, 1e-4);
  EXPECT_NEAR(ScaleAfter(2.5), 30, 1e-4);
  EXPECT_FALSE(animation.HasFinished());
  RunFrames(3, 0.25);
  EXPECT_EQ(heard, "end ");

  group.SetIsEnabled(false);
  animation.Play();
  EXPECT_NEAR(ScaleAfter(5), 10, 1e-4);
}

TEST_F(TimelineTest, PingPongMirrorsItsRealLengthAndItsOwnCurves) {
  ScaleEffect& scale = AddScale(1, 2, 0, 10);
  scale.SetUseEaseCustom(true);
  scale.SetEaseCustom({{0, 0}, {0.25f, 0.8f}, {1, 1}});
  auto& enabler = AddEffect<GameObjectEnablerEffect>(0.5f, 0.5f);
  enabler.SetStartValue(false);
  enabler.SetDisableAfterPlay(false);
  animation.SetMode(Animation::PlayMode::PingPong);

  animation.Play();
  EXPECT_FALSE(target.IsActive());
  EXPECT_NEAR(ScaleAfter(1.25), 8, 1e-4);
  EXPECT_NEAR(ScaleAfter(0.75), 10, 1e-4);
  EXPECT_TRUE(animation.IsInverted() && target.IsActive());
  EXPECT_NEAR(ScaleAfter(0.75), 8, 1e-4);
  EXPECT_NEAR(ScaleAfter(0.75), 0, 1e-4);
  EXPECT_FALSE(target.IsActive());
  EXPECT_EQ(heard, "end end ") << "a pass ends with its last effect";
}

TEST_F(TimelineTest, WhatTakesNoTimeHappensInTheFirstFrame) {
  AddScale(0, 0, 2, 3);
  AddEffect<CallbackEffect>(0, 0);
  animation.Play();
  EXPECT_EQ(ScaleAfter(0.1), 3);
  EXPECT_EQ(heard, "OnEvent end ");
}

TEST_F(TimelineTest, ACallbackMayPlayItAgainOrDestroyIt) {
  AddEffect<CallbackEffect>(1, 1).SetParameters("first");
  AddEffect<CallbackEffect>(2, 2).SetParameters("second");
  target.Get<Listener>()->Heard.Add({this, [this](const std::string&) {
                                       heard == "first " ? animation.Play() : Destroy(animation.GetObject());
                                     }});
  animation.Play();
  RunFrames(3, 5);
  EXPECT_EQ(heard, "first first ");
}

TEST_F(TimelineTest, MovesBetweenPivotsInEitherSpaceAndCopiesThem) {
  auto& move = AddEffect<TransformEffect>(0, 1);
  move.SetMovementDelta({360, 0, 5}, false);
  move.GetEndValue()->GetTransform().SetLocalScale({3, 3, 3});
  move.GetEndValue()->GetTransform().SetLocalEuler({0, 0, 90});
  move.FreezeRotation = true;
  move.SetIsLocal(true);
  move.OnBlend(1.5f);
  ExpectNear(target.GetTransform().GetLocalPosition(), {540, 0, 0});
  ExpectNear(target.GetTransform().GetLocalScale(), {4, 4, 4});
  ExpectNear(target.GetTransform().GetEuler(), {});

  Group& other = *timeline.AddAnimationItem<Group>();
  const Ref<SceneObject> formerPivot = move.GetEndValue();
  auto& moved = dynamic_cast<TransformEffect&>(*Group::MoveItem(other, timeline, move));
  EXPECT_FALSE(formerPivot);
  moved.Invert(false);
  moved.OnBlend(0);
  ExpectNear(target.GetTransform().GetLocalPosition(), {360, 0, 0});
  ExpectNear(target.GetTransform().GetLocalScale(), {3, 3, 3});
}

TEST_F(TimelineTest, AnchorsAWidgetWhereItStands) {
  root->SetScaling(Scaling::Constrained, 1280, 720, true, true);
  for (const auto& [x, side] : {std::pair{-384.f, 0.f}, {-256, 0.5f}, {64, 1}}) {
    AnchorUtility::RemoveAnchors(target, false);
    target.GetTransform().SetLocalPosition({x, 0, 0});
    EXPECT_EQ(AnchorUtility::SetAnchors(target, nullptr, AnchorMode::ClosestSide, false).AnchorMin.X, side);
    AnchorUtility::Update(target, false);
    ExpectNear(target.GetTransform().GetLocalPosition(), {x, 0, 0});
  }

  auto& effect = AddEffect<AnchorsEffect>(0, 1);
  const auto monitor = effect.CreateTargetMonitor();
  monitor->Init(&target);
  monitor->Backup();
  AnchorProperties wider = effect.GetEndValue();
  wider.OffsetMax.X += 10;
  effect.SetEndValue(wider);
  EXPECT_FALSE(monitor->HasChanged());
  effect.OnBlend(2);
  EXPECT_EQ(picture.GetWidth(), 120);
  EXPECT_TRUE(monitor->HasChanged());

  target.SetTag("Anchored");
  AnchorUtility::RemoveAnchors(*root->GetObject(), true);
  EXPECT_TRUE(AnchorUtility::IsFullyAnchored(target));
}

TEST_F(TimelineTest, ARectangleOnACanvasFollowsItsAnchors) {
  CanvasRect& outer = AnimationTransformUtility::CreateRectTransform("outer");
  SceneObject& inner = *Create("inner", outer.GetObject());
  inner.Add<CanvasRect>()->SetSize({20, 20});
  inner.GetTransform().SetLocalPosition({40, 0, 0});
  EXPECT_EQ(AnchorUtility::SetAnchorsNative(inner, AnchorMode::ClosestSide).AnchorMin, Vector2(1, 0.5f));
  outer.SetSize({300, 100});
  ExpectNear(inner.GetTransform().GetLocalPosition(), {140, 0, 0});
}

TEST_F(TimelineTest, ColoursKeepAFadeAndUniformsRoundHalvesToEven) {
  const auto material = Make<Material>();
  material->SetFloat("_Blend", 0);
  picture.SetMaterial(material);
  AddEffect<OpacityEffect>(0, 1).SetEndValue(0);
  AddEffect<ColorEffect>(0, 2).SetEndValue({1, 0, 0, 1});
  auto& uniform = AddEffect<UniformEffect>(0, 1);
  uniform.GetValues() = {{UniformEffect::UniformValueType::Integer, "_Blend", 0, 5},
                         {.UniformName = "_Other"}};

  animation.PlayAt(0.5f);
  EXPECT_EQ(picture.GetColor(), Color(1, 0.75f, 0.75f, 0.5f));
  EXPECT_EQ(material->GetFloat("_Blend"), 2);
  EXPECT_FALSE(material->Has("_Other"));
}

TEST_F(TimelineTest, SpawnsParticlesAtTheirOwnSizeAndStopsThem) {
  SceneObject* prefab = Create("sparks");
  prefab->Add<ParticleSystem>()->Stop();
  AddEffect<ParticleSpawnerEffect>(0, 0).GetParticlesPrefabs() = {prefab, nullptr};
  AddEffect<ParticleStopperEffect>(1, 1).GetParticles() = {&target};
  animation.Play();
  RunFrames(1);
  const ParticleSystem& sparks = *target.GetChild(0)->Get<ParticleSystem>();
  EXPECT_TRUE(sparks.IsPlaying());
  ExpectNear(sparks.GetTransform().GetScale(), Vector3::One());
  RunFrames(1, 1);
  EXPECT_FALSE(sparks.IsPlaying());
}

TEST_F(TimelineTest, AnEffectsGroupHasAnEffectForEachTargetAndKind) {
  auto& group = *timeline.AddAnimationItem<EffectsGroup>();
  SceneObject& second = *Add("second", {}, 10, 10)->GetObject();
  EXPECT_TRUE(group.AddTarget(target));
  EXPECT_FALSE(group.AddTarget(target));
  dynamic_cast<OpacityEffect&>(*group.AddActionType(TypeOf<OpacityEffect>())).SetEndValue(0);
  group.AddActionType(TypeOf<PositionEffect>());
  group.AddTarget(second);
  group.OverrideAnimItemsByTemplate(TypeOf<OpacityEffect>());

  auto& copy = dynamic_cast<EffectsGroup&>(*timeline.AddAndCopyAnimationItem(group));
  timeline.RemoveAnimItem(group);
  copy.RemoveTarget(target);
  EXPECT_FALSE(copy.ContainsTarget(target));
  copy.RemoveActionType(TypeOf<PositionEffect>());
  EXPECT_EQ(animation.FindEffectsByType<Effect>(),
            std::vector{animation.FindEffectByName("second - Opacity")});
  animation.PlayAt(1);
  EXPECT_EQ(second.Get<Widget>()->GetAlpha(), 0.75f);

  GameObjectUtility::AddComponent<ScaleEffect>(copy.GetItemsRoot(), 1, 0);
  EXPECT_EQ(copy.GetAnimItems().at(1)->GetStepName(), "second - Opacity");
}

TEST_F(TimelineTest, AScreenAppearsWithItsTimelineAndDisappearsWithItBackwards) {
  using GUIControl::UIViewController;
  UIViewController& screen = *UIViewController::GetFactory().Create<UIViewController>("gallery/timeline");
  screen.SetParent(root->GetObject());
  const Transform& window = screen.GetObject()->FindChild("window")->GetTransform();
  screen.SetAnimation(std::make_shared<GUIControl::UIToolAnimation>("Open"));
  screen.Show();
  const float small = window.GetLocalScale().X;
  RunFrames(5);
  EXPECT_EQ(screen.GetState(), UIViewController::ViewState::Shown);
  EXPECT_LT(small, window.GetLocalScale().X);
  screen.Hide();
  RunFrames(6);
  EXPECT_EQ(screen.GetState(), UIViewController::ViewState::Hidden);
  EXPECT_NEAR(window.GetLocalScale().X, small, 1e-4);

  EXPECT_FALSE(GUIAnimationUtility::Play(*screen.GetObject(), "Other", animation.OnEndCallback));
  EXPECT_EQ(heard, "end ");
}

}  // namespace
}  // namespace Quarrow::GUIAnimation

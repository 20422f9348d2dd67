#include "tests/walks/runner/Player.h"

#include <unistd.h>

#include <fstream>

#include "engine/audio/Audio.h"
#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Services.h"
#include "engine/platform/Store.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/Interface.h"
#include "engine/window/Display.h"
#include "engine/window/Offscreen.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrValue.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/backend/login/LoginIdentity.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/dependency/Services.h"
#include "framework/core/math/RandomSeed.h"
#include "framework/sync/IMessageCenter.h"
#include "game/boot/GameManager.h"
#include "game/player/UserData.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "game/services/ServiceLocator.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/service/SocialService.h"
#include "tests/client/Fighter.h"
#include "tests/walks/runner/Field.h"
#include "tests/walks/runner/Names.h"
#include "tests/walks/runner/Page.h"
#include "tests/walks/runner/Showcase.h"
#include "tests/walks/runner/Sight.h"
#include "tests/walks/runner/Waits.h"

namespace Walks {
namespace {

using namespace Engine;

constexpr double kFrame = 1.0 / 30;
/// How long an act waits for its target, unless its line says otherwise.
constexpr double kPatience = 15;
/// A longer wait is a jump of the clock.
constexpr double kLongestPlayedWait = 600;
/// And so is a longer stay in the background.
constexpr double kLongestPlayedAbsence = 60;
constexpr std::chrono::milliseconds kLongestWaitOfAFrame{50};
constexpr int kFramesBetweenInspections = 10;
constexpr int kFramesOfAMove = 8;
constexpr int kSamplesOfAPixel = 4;
/// What comes up or scrolls gets so much time to stand where it belongs.
constexpr double kTimeToAppear = 1;
constexpr double kTimeToRest = 0.2;
/// For what others have done to reach a page, on an everyday line. The alliances' season is asked for twice a
/// minute.
constexpr double kTimeForNews = 35;
/// For a page to open with what it has to load.
constexpr double kTimeToLoad = 5;
/// The second finger's id.
constexpr int kThumb = 1;

bool IsHeard(const std::string& what) {
  const AudioPlayer* player = AudioPlayer::Get();
  if (what == "music") return player && !player->IsMusicMuted() && !player->GetPlaylist().empty();
  if (what == "sounds") return player && !player->AreSoundsMuted();
  if (player && !player->HasGroup(what)) throw Failure("There is no sound of this name");
  return player && std::ranges::any_of(player->GetSounds(), [&what](const auto& sound) {
           return !sound->IsDone() && sound->GetName() == what;
         });
}

/// What the process holds of the machine's memory, in bytes.
std::size_t GetMemory() {
  std::ifstream pages("/proc/self/statm");
  std::size_t all = 0, resident = 0;
  pages >> all >> resident;
  return resident * static_cast<std::size_t>(sysconf(_SC_PAGESIZE));
}

double s_date = 0;
double s_clockError = 0;

}  // namespace

Player::Player(const Channel& director, Setup setup) : _director(director), _setup(std::move(setup)) {
  s_date = _setup.Date;
  s_clockError = _setup.ClockError;
  namespace TimeUtils = Quarrow::Utils::TimeUtils;
  TimeUtils::SetDeviceClock([] { return TimeUtils::Epoch + TimeUtils::FromSeconds(s_date + s_clockError); },
                            [] { return TimeUtils::FromSeconds(s_date); });
  Quarrow::Utils::RandomUtils::SetSeed(static_cast<std::uint32_t>(s_date));
  SetUrlOpener([this](const std::string& url) { return _opened.push_back(url), true; });
  _client = std::make_unique<Client>(_clock, _setup.Game);
  // Before any camera, so that the interface is up to date when a picture is drawn.
  Interface::Get();
  if (!_setup.UserId.empty()) StoreIdentity();
  if (!_setup.Openings.empty()) _openings.emplace(_setup.Openings);
}

void Player::StoreIdentity() const {
  using Quarrow::Attributes::MakeValue;
  using Quarrow::Login::LoginIdentity;
  auto& storage = *Require(
      Quarrow::Dependency::Services::GetInstance()->Resolve<Quarrow::Attributes::IAttrStorage>("persistent"));
  storage.Save(LoginIdentity::UserIdStorageKey, *MakeValue(_setup.UserId));
  storage.Save(LoginIdentity::SecurityTokenStorageKey, *MakeValue(_setup.SecurityToken));
}

Player::~Player() = default;

void Player::Serve() {
  while (_client) {
    const std::optional<Message> order = _director.Receive();
    if (!order) return;
    Message answer;
    try {
      if (order->Is == Message::Kind::Frame) {
        RunFrameAt(order->Seconds);
      } else {
        answer.Text = Perform(Act(order->Text));
      }
    } catch (const Failure& failure) {
      answer = {Message::Kind::Failed, 0, DescribeFailure(failure.what())};
    }
    _director.Send(answer);
  }
}

std::string Player::Perform(const Act& act) {
  static const std::map<std::string, void (Player::*)(const Act&)> kActs = {
      {"press", &Player::Press},        {"tap", &Player::Tap},
      {"drag", &Player::Drag},          {"hold", &Player::Hold},
      {"move", &Player::Move},          {"release", &Player::Release},
      {"pinch", &Player::Pinch},        {"rest", &Player::Rest},
      {"lift", &Player::Lift},          {"type", &Player::Type},
      {"key", &Player::Strike},         {"back", &Player::Back},
      {"wait", &Player::Wait},          {"see", &Player::See},
      {"gone", &Player::Gone},          {"reopen", &Player::Reopen},
      {"quit", &Player::Quit},          {"background", &Player::Background},
      {"picture", &Player::Picture},    {"allow", &Player::Allow},
      {"fight", &Player::Fight},        {"win", &Player::Fight},
      {"hear", &Player::Hear},          {"miss", &Player::Miss},
      {"opened", &Player::CheckOpened}, {"account", &Player::GiveAccount},
      {"size", &Player::Resize},        {"visit", &Player::Visit},
      {"show", &Player::Show},          {"store", &Player::SetStore},
      {"names", &Player::SetNames},     {"clock", &Player::SetClock}};
  static const std::map<std::string, void (*)(const Act&)> kFieldActs = {{"put", Field::Put},
                                                                         {"castle", Field::StrikeCastle},
                                                                         {"opponent", Field::TellOpponent},
                                                                         {"crowd", Field::CheckCrowd}};

  if (act.GetVerb() == "list") return _client->IsEnding() ? "  ended\n" : Sight::List();
  if (act.GetVerb() == "memory") return "  " + std::to_string(GetMemory() >> 10) + " KB\n";
  if (act.GetVerb() == "tree") {
    if (act.GetCount() == 0) return Sight::DescribeTree(nullptr);
    std::string trees;
    for (const SceneObject* object : Sight::Find(act[0])) trees += Sight::DescribeTree(object);
    return trees;
  }
  if (act.GetVerb() == "who") {
    const auto* login = Quarrow::Dependency::Services::GetInstance()->Resolve<Quarrow::Login::ILoginData>();
    return std::to_string(Require(login)->GetUserId());
  }
  if (const auto known = kActs.find(act.GetVerb()); known != kActs.end()) {
    (this->*known->second)(act);
  } else if (const auto onField = kFieldActs.find(act.GetVerb()); onField != kFieldActs.end()) {
    // The act may draw, and only one picture in memory can be drawn into.
    CloseDisplay();
    onField->second(act);
  } else {
    throw Failure("There is no such act; see tests/walks/README.md");
  }
  if (_client) _inspector.CheckScreen(s_date);
  _inspector.CheckLog();
  return {};
}

std::string Player::DescribeFailure(const std::string& reason) {
  if (!_client) return reason;
  std::string text = reason + "\nOn the screen:\n" + Sight::List();
  if (_setup.FailurePicture.empty()) return text;
  // No time passes meanwhile, so the backend can't refuse anything, which would fail within this failure.
  Draw(_setup.FailurePicture, s_date);
  return text + "A picture of it: " + _setup.FailurePicture.string();
}

// ---- fingers and keys

void Player::Press(const Act& act) {
  TapAt(AwaitReachable(act[0], act.GetSeconds(1, kPatience)));
}

void Player::Tap(const Act& act) {
  TapAt(Locate(act.GetCount() > 1 ? act[0] + "," + act[1] : act[0]));
}

void Player::Drag(const Act& act) {
  Hold(act);
  MoveTo(Locate(act[1]));
  Release(act);
}

void Player::Hold(const Act& act) {
  Touch(TouchPhase::Began, Locate(act[0]));
}

void Player::Move(const Act& act) {
  MoveTo(Locate(act[0]));
}

void Player::Release(const Act&) {
  Touch(TouchPhase::Ended, _finger);
}

void Player::Pinch(const Act& act) {
  const auto factor = static_cast<float>(act.GetNumber(0));
  const Vector2 middle = Screen::GetSize() / 2;
  const auto report = [&](TouchPhase phase, float spread) {
    const Vector2 half{Screen::GetSize().Y / 6 * spread, 0};
    Input::Get().ReportTouch(0, phase, middle - half);
    Input::Get().ReportTouch(1, phase, middle + half);
    NextFrame();
  };
  report(TouchPhase::Began, 1);
  for (int i = 1; i <= kFramesOfAMove; i++)
    report(TouchPhase::Moved, std::lerp(1.f, factor, static_cast<float>(i) / kFramesOfAMove));
  report(TouchPhase::Ended, factor);
}

void Player::Rest(const Act& act) {
  Input::Get().ReportTouch(kThumb, TouchPhase::Began, _thumb = Locate(act[0]));
  NextFrame();
}

void Player::Lift(const Act&) {
  Input::Get().ReportTouch(kThumb, TouchPhase::Ended, _thumb);
  NextFrame();
}

void Player::Type(const Act& act) {
  Input::Get().ReportTyped(act[0]);
  NextFrame();
}

void Player::Strike(const Act& act) {
  static const std::map<std::string, Key> kKeys = {
      {"Enter", Key::Enter}, {"Backspace", Key::Backspace}, {"Delete", Key::Delete}, {"Left", Key::Left},
      {"Right", Key::Right}, {"Home", Key::Home},           {"End", Key::End}};
  const auto key = kKeys.find(act[0]);
  if (key == kKeys.end()) throw Failure("There is no such key");
  StrikeKey(key->second);
}

void Player::Back(const Act&) {
  StrikeKey(Key::Back);
}

void Player::Fight(const Act& act) {
  using Testing::Fighter;
  for (const double end = s_date + kPatience; !Fighter::CanFight(); NextFrame()) {
    if (s_date < end) continue;
    if (act.GetCount() > 0) return;
    throw Failure("No battle runs");
  }
  Fighter fighter([this] { NextFrame(); }, static_cast<unsigned>(_frames));
  if (act.GetVerb() == "win") fighter.MakePlan();
  const double end = s_date + act.GetSeconds(0, kLongestPlayedWait);
  while (Fighter::CanFight() && s_date < end) fighter.Move();
  if (act.GetCount() == 0 && Fighter::CanFight()) throw Failure("The battle doesn't end");
}

void Player::StrikeKey(Key key) {
  for (const bool isDown : {true, false}) {
    Input::Get().ReportKey(key, isDown);
    NextFrame();
  }
}

void Player::Touch(TouchPhase phase, Vector2 point) {
  Input::Get().ReportTouch(0, phase, _finger = point);
  NextFrame();
}

void Player::TapAt(Vector2 point) {
  Touch(TouchPhase::Began, point);
  Touch(TouchPhase::Ended, point);
}

void Player::MoveTo(Vector2 point) {
  const Vector2 from = _finger;
  for (int i = 1; i <= kFramesOfAMove; i++)
    Touch(TouchPhase::Moved, Lerp(from, point, static_cast<float>(i) / kFramesOfAMove));
  NextFrame();
}

// ---- looking

Vector2 Player::AwaitReachable(const std::string& target, double seconds) {
  // A target that pulses or bobs never stands quite still.
  const float still = Screen::GetSize().Y / 200;
  const double end = s_date + seconds;
  double nextDrag = s_date + kTimeToAppear;
  std::optional<Vector2> before;
  while (true) {
    Sight::Aim aim{{}, "isn't there"};
    std::optional<Sight::Drag> drag;
    for (const SceneObject* object : Sight::Find(target)) {
      const Sight::Aim candidate = Sight::AimAt(*object);
      if (candidate.Obstacle != "is hidden" || aim.Obstacle == "isn't there") aim = candidate;
      if (aim.Obstacle.empty()) break;
      if (!drag) drag = Sight::FindDragTo(*object);
    }
    if (!aim.Obstacle.empty() && drag && s_date >= nextDrag && s_date < end) {
      Touch(TouchPhase::Began, drag->From);
      MoveTo(drag->To);
      // The list glides on under a finger that doesn't rest before it leaves.
      Pass(kTimeToRest);
      Touch(TouchPhase::Ended, drag->To);
      nextDrag = s_date + kTimeToAppear;
      continue;
    }
    if (aim.Obstacle.empty() && before && (aim.Point - *before).GetLength() <= still) return aim.Point;
    if (s_date >= end) throw Failure(target + " " + (aim.Obstacle.empty() ? "keeps moving" : aim.Obstacle));
    before = aim.Obstacle.empty() ? std::optional(aim.Point) : std::nullopt;
    NextFrame();
  }
}

Vector2 Player::Locate(const std::string& place) {
  if (const std::size_t comma = place.find(','); comma != place.npos) {
    const auto x = ReadNumber(place.substr(0, comma)), y = ReadNumber(place.substr(comma + 1));
    if (x && y) return Sight::FromWalkPoint({static_cast<float>(*x), static_cast<float>(*y)});
  }
  for (const double end = s_date + kPatience; s_date < end; NextFrame()) {
    const std::vector<SceneObject*> found = Sight::Find(place);
    for (const SceneObject* object : found) {
      if (Sight::IsVisible(*object)) return Sight::AimAt(*object).Point;
    }
    // A lane or a slot may be a collider and nothing else.
    for (const SceneObject* object : found) {
      if (const Sight::Aim aim = Sight::AimAt(*object); aim.Obstacle.empty()) return aim.Point;
    }
  }
  throw Failure(place + " isn't to be seen");
}

void Player::See(const Act& act) {
  AwaitVisibility(act, true);
}

void Player::Gone(const Act& act) {
  AwaitVisibility(act, false);
}

void Player::AwaitVisibility(const Act& act, bool isVisible) {
  const double end = s_date + act.GetSeconds(1, kPatience);
  const auto isSeen = [](const SceneObject* object) { return Sight::IsVisible(*object); };
  while (std::ranges::any_of(Sight::Find(act[0]), isSeen) != isVisible) {
    if (s_date >= end) throw Failure(act[0] + (isVisible ? " isn't to be seen" : " is still there"));
    NextFrame();
  }
}

void Player::Reopen(const Act&) {
  const auto read = [this](const Page& page) {
    page.Rewind();
    Pass(kTimeToAppear);
    return page.Read();
  };
  const auto listMissing = [](const std::vector<std::string>& texts, std::vector<std::string> others) {
    std::string lines;
    for (const std::string& text : texts) {
      const auto same = std::ranges::find(others, text);
      same == others.end() ? void(lines += "  " + text + "\n") : void(others.erase(same));
    }
    return lines;
  };
  if (!Page::FindInSight()) return;
  KT::SocialService& social = *KT::ServiceLocator::GetSocialService();
  // Gifts that were taken would go with the next opening.
  social.GetAllianceMessageCenter().DeleteAllMessages();
  // Letters come when the player does something that the backend has to know.
  KT::ServiceLocator::GetMessageCenter()->UpdateMessages();
  Pass(kTimeForNews);
  // It may have closed meanwhile.
  const std::optional<Page> page = Page::FindInSight();
  if (!page) return;
  // A page that is as old as what the client knows must differ as well.
  social.ReloadAfterResponseRequestJoin();
  Pass(kTimeToLoad);
  const std::vector<std::string> before = read(*page);
  for (const std::string& target : page->GetWay()) TapAt(AwaitReachable(target, kPatience));
  Pass(kTimeToLoad);
  const std::vector<std::string> after = read(*page);
  if (before != after) {
    throw Failure("Opened anew, the page says something else, or in another order. It no longer says:\n" +
                  listMissing(before, after) + "It didn't say:\n" + listMissing(after, before));
  }
}

void Player::Hear(const Act& act) {
  if (!IsHeard(act[0])) throw Failure("There is no " + act[0]);
}

void Player::Miss(const Act& act) {
  if (IsHeard(act[0])) throw Failure("The " + act[0] + " can be heard");
}

void Player::CheckOpened(const Act& act) {
  if (std::erase(_opened, act[0]) != 1) throw Failure("This address wasn't opened, or more than once");
}

void Player::GiveAccount(const Act& act) {
  auto& platform = Engine::Supplied<Engine::GameServices>::Get();
  platform.Accepts = true;
  platform.Player = {.Id = act[0], .Name = act[0]};
  platform.ServerCode = act[0];
}

void Player::Resize(const Act& act) {
  Screen::SetSize(static_cast<int>(act.GetNumber(0)), static_cast<int>(act.GetNumber(1)));
  CloseDisplay();
  NextFrame();
}

void Player::Visit(const Act&) {
  namespace UserDataAttrConverter = KT::Model::Persistence::AttrConverters::UserDataAttrConverter;
  const auto host = UserDataAttrConverter::ToAttr(*KT::ServiceLocator::GetUserData());
  KT::GameManager::GetInstance()->VisitOtherPlayersIsland(*host);
}

void Player::Show(const Act& act) {
  Showcase::Show(act[0]);
  NextFrame();
}

void Player::SetStore(const Act& act) {
  using enum Store::Outcome;
  static const std::map<std::string, Store::Outcome> kOutcomes = {
      {"sells", Bought}, {"refuses", Failed}, {"cancelled", Cancelled}};
  const auto outcome = kOutcomes.find(act[0]);
  if (outcome == kOutcomes.end()) throw Failure("The store \"sells\", \"refuses\" or is \"cancelled\"");
  Store::Get().Next = outcome->second;
}

void Player::SetNames(const Act& act) {
  Names::SetAreSilent(act[0] == "silent");
}

void Player::SetClock(const Act& act) {
  s_clockError = act.GetNumber(0);
}

void Player::Picture(const Act& act) {
  // The frame runs either way, so that a walk goes alike with and without pictures.
  if (_setup.Pictures.empty()) return Advance(kFrame);
  Draw(_setup.Pictures / (act[0] + ".png"), AwaitFrame(kFrame));
  WriteFile(_setup.Pictures / (act[0] + ".txt"), Sight::ListPanels());
  WriteFile(_setup.Pictures / (act[0] + ".small"), Sight::ListSmallWriting());
}

void Player::Draw(const std::filesystem::path& file, double date) {
  // The next picture finds the meshes and shaders of this one.
  if (!_display) {
    _offscreen = std::make_unique<Offscreen>(kSamplesOfAPixel);
    _display = std::make_unique<Display>(_client->GetWorld(), _offscreen->GetFramebuffer());
  }
  _display->SetIsDrawing(true);
  RunFrameAt(date);
  _display->SetIsDrawing(false);
  if (!WriteFile(file, _offscreen->Read()->EncodePng()))
    throw std::runtime_error("The picture can't be written to " + file.string());
}

void Player::CloseDisplay() {
  _display.reset();
  _offscreen.reset();
}

void Player::Allow(const Act& act) {
  _inspector.Allow(act[0]);
}

// ---- time

void Player::Wait(const Act& act) {
  const double seconds = act.GetSeconds(0);
  if (seconds <= kLongestPlayedWait) return Pass(seconds);
  // What is on the wire arrives before the jump, and what the jump causes is seen after it.
  Pass(1);
  Advance(seconds - 2);
  Pass(1);
}

void Player::Background(const Act& act) {
  Activity::Pause();
  // A game that was asked to quit ends instead of resting.
  while (_client->NeedsFrames() && !_client->HasEnded()) Advance(kFrame);
  const double seconds = act.GetSeconds(0, 1);
  // The others go on meanwhile.
  const bool isShort = seconds <= kLongestPlayedAbsence;
  for (double passed = kFrame; isShort && passed < seconds; passed += kFrame) AwaitFrame(kFrame);
  Advance(isShort ? kFrame : seconds);
  Activity::Resume();
  NextFrame();
}

void Player::Quit(const Act&) {
  _client->GetWorld().Quit();
  while (!_client->HasEnded()) Advance(kFrame);
  CloseDisplay();
  _client.reset();
}

void Player::Pass(double seconds) {
  for (auto frames = std::lround(seconds / kFrame); frames > 0; frames--) NextFrame();
}

void Player::NextFrame() {
  Advance(kFrame);
  if (++_frames % kFramesBetweenInspections == 0) _inspector.CheckScreen(s_date);
  _inspector.CheckLog();
}

void Player::Advance(double seconds) {
  RunFrameAt(AwaitFrame(seconds));
}

double Player::AwaitFrame(double seconds) {
  _director.Send({Message::Kind::NeedsFrame, seconds});
  const std::optional<Message> frame = _director.Receive();
  if (!frame) throw std::runtime_error("The walk's director has gone");
  if (!frame->Text.empty()) throw Failure(frame->Text);
  return frame->Seconds;
}

void Player::RunFrameAt(double date) {
  _clock.Advance(date - std::exchange(s_date, date));
  Names::SetTime(date);
  TakeWaits();
  if (_openings) {
    _openings->Measure([this] { _client->RunFrame(); });
  } else {
    _client->RunFrame();
  }
  const auto wait = std::chrono::duration_cast<std::chrono::milliseconds>(TakeWaits());
  if (wait > kLongestWaitOfAFrame)
    Console::Write(LogKind::Error,
                   "The frame waited for the network: " + std::to_string(wait.count()) + " ms");
}

}  // namespace Walks

#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Callback.h"

/// What others supply on a phone: networks, support, advertising. Each class here says what the client asks
/// of one of them, and plays it: its members tell how it answers, and what it was asked. Whoever has the real
/// one derives from the class and puts it in its place.
///
/// Answers come when the next frame begins, never inside the call.
namespace Engine {

class Texture;

/// The one in use: `Supplied<SocialNetwork>::Get()`.
template <class Service>
class Supplied {
 public:
  static Service& Get() { return *Holder(); }
  /// Null for the one that is only played.
  static void Set(std::shared_ptr<Service> service) {
    Holder() = service ? std::move(service) : std::make_shared<Service>();
  }

 private:
  static std::shared_ptr<Service>& Holder() {
    static std::shared_ptr<Service> service = std::make_shared<Service>();
    return service;
  }
};

using TextPairs = std::vector<std::pair<std::string, std::string>>;
/// An error text, empty on success, and what was asked for.
using Answered = Callback<void(const std::string& error, const std::string& answer)>;

class SocialNetwork {
 public:
  virtual ~SocialNetwork() = default;

  struct Token {
    std::string Text;
    std::vector<std::string> Permissions;
  };
  /// People who are offered together.
  struct FilterGroup {
    std::string Name;
    std::vector<std::string> UserIds;
  };
  struct AppRequest {
    std::string Title;
    std::string Message;
    std::string Data;
    std::vector<std::string> To;
    std::vector<std::string> Excluded;
    /// Names of the network's own filters, and groups.
    std::vector<std::variant<std::string, FilterGroup>> Filters;
  };
  struct Post {
    std::string To;
    std::string Link;
    std::string Name;
    std::string Caption;
    std::string Description;
    std::string Picture;
  };

  virtual bool IsInitialized() const { return _isInitialized; }
  virtual void Initialize(Callback<void()> done);
  virtual bool HasSession() const { return _token != nullptr; }
  /// Null without a session.
  virtual const Token* GetToken() const { return _token.get(); }
  /// Shows the network's own dialog.
  virtual void LogIn(const std::vector<std::string>& permissions,
                     Callback<void(const std::string& error)> done);
  virtual void LogOut() { _token = nullptr; }
  /// The answer is a text, or the bytes of a picture.
  virtual void Query(const std::string& path, const std::string& method, const TextPairs& form,
                     Answered done);
  virtual void SendRequest(const AppRequest& request, Answered done);
  virtual void Share(const Post& post, Answered done);

  std::string AppId;
  std::string ApiVersion = "v2.8";

  /// What the next calls fail with.
  std::string Error;
  /// Whether the player closes the login without a word.
  bool ClosesLogin = true;
  /// By the path that was asked for, without what follows a "?".
  std::map<std::string, std::string> Answers;
  std::vector<AppRequest> Requests;
  std::vector<Post> Posts;

 private:
  bool _isInitialized = false;
  std::shared_ptr<Token> _token;
};

class GameServices {
 public:
  virtual ~GameServices() = default;

  struct Person {
    std::string Id;
    std::string Name;
    std::string PictureUrl;
    bool IsUnderage = false;
    /// Where the service hands out the picture itself.
    std::shared_ptr<Texture> Picture;
  };
  struct Achievement {
    std::string Id;
    std::string Name;
    std::string Description;
    std::string PictureUrl;
    int Steps = 0;
    int TotalSteps = 0;
    bool IsUnlocked = false;
    bool IsIncremental = false;
    // Of a service that counts in percent, not in steps.
    float Percent = 0;
    int Points = 0;
    bool IsHidden = false;
    std::string AchievedDescription;
  };
  struct ScoreRequest {
    std::string Board;
    int Count = 0;
    bool IsCentred = false;
    bool IsFriendsOnly = false;
    /// 1, 7, or 0 for all time.
    int Days = 0;
  };
  struct Score {
    std::string Person;
    std::int64_t Value = 0;
    int Rank = 0;
  };
  struct Board {
    std::string Title;
    std::vector<Score> Scores;
    std::int64_t OwnScore = 0;
  };
  /// How the player plays, as the service sees it.
  struct Statistics {
    float AverageSession = 0;
    float ChurnProbability = 0;
    int DaysSinceLastPlayed = 0;
    int Purchases = 0;
    int Sessions = 0;
    float SessionPercentile = 0;
    float SpendPercentile = 0;
  };
  /// What the player chose on the screen of quests.
  struct QuestChoice {
    enum class Kind : int { Nothing, Accept, ClaimMilestone };
    Kind Choice = Kind::Nothing;
    std::string Quest;
    std::string Milestone;
    /// Why nothing was chosen.
    int Status = 0;
    std::string StatusName;
  };
  using Done = Callback<void(bool isSuccess)>;
  /// Takes no list after a failure.
  template <class T>
  using Loaded = Callback<void(const std::optional<std::vector<T>>&)>;

  virtual void LogIn(bool isSilent, Done done);
  virtual void LogOut() { _isLoggedIn = false; }
  virtual bool IsLoggedIn() const { return _isLoggedIn; }
  virtual Person GetPlayer() const { return Player; }
  /// A code with which a server may ask for the player.
  virtual void GetServerCode(Answered done);
  virtual void LoadFriends(Loaded<Person> done);
  virtual void LoadPeople(const std::vector<std::string>& ids,
                          Callback<void(const std::vector<Person>&)> done);

  /// Nothing after a failure.
  virtual void LoadStatistics(Callback<void(const std::optional<Statistics>&)> done);

  virtual void LoadAchievements(Loaded<Achievement> done);
  /// As the service knows it by now.
  virtual std::optional<Achievement> FindAchievement(const std::string& id) const;
  /// Steps count on top of those that are there; a plain achievement is unlocked.
  virtual void Advance(const std::string& achievement, int steps, Done done);
  virtual void ReportProgress(const std::string& achievement, float percent, Done done);
  virtual void ResetAchievements(Done done);
  /// Nothing after a failure.
  virtual void LoadScores(const ScoreRequest& request, Callback<void(const std::optional<Board>&)> done);
  virtual void ReportScore(const std::string& board, std::int64_t score, Done done);
  virtual void CountEvent(const std::string& event, std::uint32_t quantity) { Events[event] += quantity; }
  /// A screen of the service: "achievements", "leaderboards", or that of a board.
  virtual void ShowScreen(const std::string& name) { Screens.push_back(name); }
  virtual void ShowQuests(Callback<void(const QuestChoice&)> done);
  // The status is 0 for a success.
  virtual void AcceptQuest(const std::string& quest, Callback<void(int status)> done);
  virtual void ClaimMilestone(const std::string& milestone, Callback<void(int status)> done);

  /// Whether the player agrees to log in when asked.
  bool Accepts = false;
  /// Friends, achievements and scores can then be neither loaded, reported nor reset.
  bool IsOffline = false;
  /// Whether the service announces each achievement that is completed.
  bool ShowsBanners = false;
  Person Player{"player-1", "Player", "", false};
  std::string ServerCode;
  std::vector<Person> Friends;
  std::vector<Achievement> Achievements;
  std::map<std::string, Board> Boards;
  std::map<std::string, std::uint64_t> Events;
  std::vector<std::string> Screens;
  std::optional<GameServices::Statistics> PlayerStatistics;
  QuestChoice NextChoice{.Status = -1, .StatusName = "Closed"};
  int QuestStatus = 0;

 private:
  bool _isLoggedIn = false;
};

class CustomerSupport {
 public:
  virtual ~CustomerSupport() = default;

  /// How its screens behave, and what support is told about the player.
  struct Options {
    /// "always", "never" or "after_viewing_faqs".
    std::string ContactUs;
    // "yes" or "no".
    std::string SearchOnNewConversation;
    std::string ResolutionQuestion;
    std::vector<std::string> Tags;
    TextPairs MetaData;
  };

  /// With the settings that came with the service.
  virtual void Install() { IsInstalled = true; }
  virtual void SetUser(const std::string& id) { User = id; }
  virtual void SetLanguage(const std::string& language) { Language = language; }
  virtual void RegisterCallbacks() { HasCallbacks = true; }
  virtual void SetDeviceToken(const std::string& token) { DeviceToken = token; }
  /// An empty section shows all questions.
  virtual void ShowQuestions(const std::string& section, const Options& options) {
    Shown.push_back({"questions " + section, options});
  }
  virtual void ShowConversation(const Options& options) { Shown.push_back({"conversation", options}); }
  virtual void OpenMessage(const std::string& issue) { Shown.push_back({"issue " + issue, {}}); }
  virtual int CountUnread() { return Unread; }

  bool IsInstalled = false;
  bool HasCallbacks = false;
  std::string User;
  std::string Language;
  std::string DeviceToken;
  int Unread = 0;
  std::vector<std::pair<std::string, Options>> Shown;
};

/// Learns from which advertisement a player came.
class Attribution {
 public:
  virtual ~Attribution() = default;

  virtual void SetUser(const std::string& id) { User = id; }
  virtual void SetApp(const std::string& id) { App = id; }
  /// Begins to report.
  virtual void SetKey(const std::string& key) { HasKey = !key.empty(); }
  virtual void SetIsDebugging(bool isDebugging) { IsDebugging = isDebugging; }
  /// JSON with an "af_status".
  virtual void LoadConversion(Callback<void(const std::string& data)> done);

  std::string User;
  std::string App;
  bool HasKey = false;
  bool IsDebugging = false;
  std::string Conversion = R"({"af_status": "Organic"})";
};

/// Short films for which the player is rewarded.
class VideoAds {
 public:
  virtual ~VideoAds() = default;

  enum class Found : int { Ad, Nothing, Failure };
  /// Whether the service itself tells the player of the reward.
  enum class Notice : int { Off, On };
  /// Names one film that was found.
  using Film = int;
  struct Offer {
    Found Result = Found::Nothing;
    Film Ad = 0;
    std::string Error;
  };
  struct End {
    bool IsFailure = false;
    /// "CLOSE_FINISHED", "CLOSE_ABORTED" or "ERROR".
    std::string Message;
  };

  virtual void Start([[maybe_unused]] const std::string& app, const std::string& user,
                     [[maybe_unused]] const std::string& securityToken) {
    User = user;
  }
  virtual void Request(Notice notice, Callback<void(const Offer&)> done);
  virtual void Show(Film film, Callback<void(Film)> started, Callback<void(const End&)> finished);
  // The adapter to the network that delivers the films.
  virtual void StartAdapter() {}
  virtual void SetIsPaused(bool isPaused) { IsPaused = isPaused; }

  int Requests = 0;
  bool IsPaused = true;
  std::string User;
  Found Next = Found::Nothing;
  std::string Error;
  End Ends{false, "CLOSE_FINISHED"};
};

}  // namespace Engine

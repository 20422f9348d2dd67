#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Files.h"
#include "tests/server/BackendTest.h"

namespace Server::Testing {
namespace {

/// The program ./serve, which is killed at the end of the scope.
class Served {
 public:
  explicit Served(const std::filesystem::path& folder) {
    int output[2];
    EXPECT_EQ(pipe(output), 0);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("serve");
    const char* arguments[] = {"serve", "--listen", "127.0.0.1", "--data", folder.c_str(), nullptr};
    const int error =
        posix_spawn(&_process, program.c_str(), &actions, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(output[1]);
    if (error != 0) throw std::runtime_error("Can't start " + program);

    char line[1000] = {};
    EXPECT_GT(read(output[0], line, sizeof line - 1), 0);
    close(output[0]);
    std::sscanf(line, "./run --backend http://127.0.0.1:%d", &Port);
  }
  ~Served() {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
  }

  int Port = 0;

 private:
  pid_t _process = 0;
};

/// Saves the number in the game and in the battle profile: two commands of one packet.
std::string MakeSave(int number) {
  const std::string n = std::to_string(number);
  return ToJson(*Caller::Parse(
      "{'pid': 1, 'commands': [{'cid': 'a" + n + "', 'cmd': 'sync', 'args': {'key': 'data', 'value': {'N': " +
      n + "}}}, {'cid': 'b" + n + "', 'cmd': 'sync_battle_player', 'args': {'cards_found': " + n + "}}]}"));
}

TEST(KilledBackend, StartsAgainWithAllThatItAcknowledgedAndNoHalfPacket) {
  const auto folder = std::filesystem::path(testing::TempDir()) / ("books-" + std::to_string(getpid()));
  int acknowledged = 0;
  for (int life = 0; life < 4; ++life) {
    std::optional<Served> served(folder);
    Caller player(served->Port, {}, 42);
    const int saved = At(player.LogIn(), "user/N");
    EXPECT_TRUE(saved == acknowledged || saved == acknowledged + 1);
    EXPECT_EQ(At(player.Query("profile.info", "id=42"), "player_stats/cards_found"), saved);

    for (int i = 0; i < 3; ++i) ASSERT_EQ(player.Post("packet", MakeSave(++acknowledged)).Status, 200);
    // It dies at another moment of this one each time.
    player.Send("POST", player.GetTarget("packet"), MakeSave(acknowledged + 1));
    usleep(static_cast<useconds_t>(life * 300));
    served.reset();

    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      const std::string content = Engine::ReadFile(file.path()).value();
      EXPECT_TRUE(content.find(player.Token) == std::string::npos &&
                  content.find(player.Session) == std::string::npos);
      EXPECT_EQ(file.status().permissions() & std::filesystem::perms::others_all,
                std::filesystem::perms::none);
    }
  }

  {
    const Backend first({.DataFolder = folder});
    EXPECT_THROW(Backend({.DataFolder = folder}), std::runtime_error) << "books have one keeper";
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Server::Testing

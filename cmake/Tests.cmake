# A test program for each subject. Each links only what its subject may use, so the linker checks the layers.

enable_testing()
# The tests find their own files beside the programs.
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/tests ${CMAKE_BINARY_DIR}/tests SYMBOLIC)

# The linker sees what a module calls, and this test what it includes.
get_property(modules GLOBAL PROPERTY modules)
file(WRITE ${CMAKE_BINARY_DIR}/modules.txt ${modules})
add_test(NAME includes COMMAND Python3::Interpreter tools/includes ${CMAKE_BINARY_DIR}/modules.txt
         WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})

add_module(test_support DIRECTORIES tests/support)

add_test_program(engine DIRECTORIES tests/engine USES engine test_support)

add_test_program(render DIRECTORIES tests/render USES engine_window PkgConfig::SDL2 PkgConfig::SDL2_mixer)

add_test_program(framework DIRECTORIES tests/framework USES framework test_support)

set(gamedata_tests tests/game/events tests/game/model tests/game/persistence tests/game/utils)
add_test_program(gamedata DIRECTORIES ${gamedata_tests} USES battle game_events)

set(player_tests tests/game/commands tests/game/player)
add_test_program(player DIRECTORIES ${player_tests} USES game_player)

# Battles that play by themselves, recorded ones and random ones.
set(golden_battles tests/battles/GoldenBattle.cpp tests/battles/ScriptedBattle.cpp)
set(watched_battles tests/battles/Findings.cpp tests/battles/RandomBattle.cpp tests/battles/Watcher.cpp)
add_test_program(battle DIRECTORIES tests/game/battle/sim tests/game/battle/units
  SOURCES ${golden_battles} ${watched_battles}
  USES battle)

add_test_program(lockstep DIRECTORIES tests/game/battle/net EXCEPT tests/game/battle/net/live USES battle_net)

add_test_program(services DIRECTORIES tests/game/assets tests/game/services tests/game/tracking
  USES game_services framework server test_support)
add_test_program(live DIRECTORIES tests/game/battle/net/live USES battle_live server test_support)
add_test_program(creatures DIRECTORIES tests/game/creatures USES game_creatures test_support)

# What all screens are made of, the home map, and the battle's scene.
add_test_program(interface DIRECTORIES tests/game/ui USES game_ui test_support)
add_test_program(map DIRECTORIES tests/game/map tests/game/hud tests/game/popups USES game_map test_support)
add_test_program(scene DIRECTORIES tests/game/battle/ai tests/game/battle/driver tests/game/battle/view
  SOURCES ${golden_battles} ${watched_battles} tests/battles/ViewWatcher.cpp
  USES battle_scene test_support)

# The screens over the map.
add_test_program(rewards DIRECTORIES tests/game/rewards USES game_rewards test_support)
add_test_program(leagues DIRECTORIES tests/game/leagues USES game_leagues test_support)
add_test_program(cards DIRECTORIES tests/game/cards USES game_cards test_support)
add_test_program(tutorials DIRECTORIES tests/game/tutorials USES game_tutorials test_support)
add_test_program(social DIRECTORIES tests/game/social USES game_social test_support)
add_test_program(goals DIRECTORIES tests/game/goals USES game_goals test_support)

# The templates name components of every module.
add_test_program(assets DIRECTORIES tests/assets USES client_app)

# The whole client with its backend, seen through the eyes of a walk.
set(walk_eyes tests/walks/runner/Act.cpp tests/walks/runner/English.cpp tests/walks/runner/Inspector.cpp
              tests/walks/runner/Sight.cpp)
set(fighter tests/client/Fighter.cpp tests/client/Tactics.cpp)
find_sources(lives tests/months tests/months/Main.cpp)
set(computer_battles tests/battles/ComputerBattles.cpp tests/battles/Findings.cpp tests/battles/RandomBattle.cpp
                     tests/battles/ScriptedBattle.cpp)
add_test_program(client DIRECTORIES tests/client SOURCES ${walk_eyes} ${lives} ${computer_battles} USES client_app)

add_test_program(server DIRECTORIES tests/server USES game server test_support)
# One test kills the program.
add_dependencies(tests_server serve)

add_program(benchmarks EXCLUDE_FROM_ALL DIRECTORIES benchmarks tests/server/support
  SOURCES ${walk_eyes} ${fighter} tests/client/RunningClient.cpp
  USES client_app test_support GTest::gmock benchmark::benchmark CURL::libcurl PkgConfig::OpenGL)

# Months that players live, for balancing the practice tables.
add_program(months EXCLUDE_FROM_ALL DIRECTORIES tests/months
  SOURCES ${walk_eyes} ${fighter} tests/client/RunningClient.cpp
  USES client_app GTest::gmock)

# Does more with the battles that play by themselves, and lets the computer play some in the client.
add_program(battles EXCLUDE_FROM_ALL DIRECTORIES tests/battles
  SOURCES ${walk_eyes} ${fighter} tests/client/RunningClient.cpp
          tests/months/ComputerWatcher.cpp tests/months/QuickBattle.cpp
  USES client_app GTest::gmock)

# Walks: scripts that play the client from its start.
add_program(walk DIRECTORIES tests/walks/runner
  SOURCES ${fighter} tests/client/GoalGiver.cpp tests/support/Line.cpp
  USES client_app)
set_property(TARGET walk PROPERTY ENABLE_EXPORTS ON)
add_dependencies(benchmarks walk)
file(GLOB_RECURSE walks CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/tests/walks tests/walks/*.walk)
foreach(file ${walks})
  string(REGEX REPLACE "\\.walk$" "" name ${file})
  string(REPLACE / . name ${name})
  add_test(NAME walk.${name} COMMAND walk tests/walks/${file} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set_tests_properties(walk.${name} PROPERTIES TIMEOUT 900)
endforeach()
set_tests_properties(walk.runner.failure PROPERTIES PASS_REGULAR_EXPRESSION "Nothing isn't to be seen")
# The longest ones begin first, so that the others don't wait for them at the end.
set_tests_properties(walk.new_player walk.tutorials.killed walk.roaming.graduate walk.roaming.newcomer
                     PROPERTIES COST 1)

# The modules from the ground up, each with the modules and libraries that it uses.

# ---- engine: what the game runs on

add_module(engine_core OPTIMIZED DIRECTORIES engine/core LIBRARIES PkgConfig::RapidJSON)
add_module(engine_scene OPTIMIZED DIRECTORIES engine/scene USES engine_core)
add_module(engine_resources OPTIMIZED DIRECTORIES engine/resources USES engine_scene)
add_module(engine_input DIRECTORIES engine/input USES engine_scene)
add_module(engine_physics OPTIMIZED DIRECTORIES engine/physics USES engine_scene)
add_module(engine_render OPTIMIZED DIRECTORIES engine/render USES engine_resources LIBRARIES PkgConfig::SDL2_image)
add_module(engine_tween OPTIMIZED DIRECTORIES engine/tween USES engine_resources)
add_module(engine_animation OPTIMIZED DIRECTORIES engine/animation USES engine_render engine_tween)
add_module(engine_particles OPTIMIZED DIRECTORIES engine/particles USES engine_render engine_tween)
add_module(engine_behaviour DIRECTORIES engine/behaviour USES engine_scene)
add_module(engine_audio DIRECTORIES engine/audio USES engine_resources)
add_module(engine_ui OPTIMIZED DIRECTORIES engine/ui
  USES engine_input engine_physics engine_render engine_tween
  LIBRARIES Freetype::Freetype PkgConfig::HarfBuzz PkgConfig::FriBidi)
add_module(engine_net DIRECTORIES engine/net
  USES engine_resources
  LIBRARIES CURL::libcurl OpenSSL::SSL ZLIB::ZLIB PkgConfig::ENet)
add_module(engine_platform DIRECTORIES engine/platform USES engine_input engine_render)
# All of the engine that runs without a window.
add_module(engine
  USES engine_animation engine_audio engine_behaviour engine_net engine_particles engine_platform engine_ui)
add_module(engine_window OPTIMIZED DIRECTORIES engine/window
  USES engine
  LIBRARIES PkgConfig::SDL2 PkgConfig::SDL2_mixer PkgConfig::OpenGL Freetype::Freetype PkgConfig::HarfBuzz)

# ---- framework: services that know no game

# The sine table of Fix64 is computed by the build, and is the same on every machine.
add_executable(sine_table tools/SineTable.cpp)
add_custom_command(
  OUTPUT generated/SineTable.inc
  COMMAND ${CMAKE_COMMAND} -E make_directory generated
  COMMAND sine_table generated/SineTable.inc
  DEPENDS sine_table
  VERBATIM)

# The parts of the core that need a running scene.
set(core_runtime framework/core/dependency framework/core/platform framework/core/scene
                 framework/core/scheduling framework/core/toolkit)
add_module(framework_core OPTIMIZED DIRECTORIES framework/core EXCEPT ${core_runtime}
  SOURCES ${CMAKE_BINARY_DIR}/generated/SineTable.inc
  USES engine_core
  LIBRARIES OpenSSL::Crypto)
target_include_directories(framework_core_objects PRIVATE ${CMAKE_BINARY_DIR}/generated)
add_module(framework_attributes OPTIMIZED DIRECTORIES framework/attributes EXCEPT framework/attributes/storage
  USES framework_core
  LIBRARIES PkgConfig::RapidJSON)
add_module(framework_events DIRECTORIES framework/events USES framework_core)
# What the game tells the backend, the analytics and the store: records and interfaces that send nothing themselves.
add_module(framework_interfaces DIRECTORIES framework/purchase framework/social/members framework/sync framework/tracking
  USES framework_attributes)
add_module(framework_runtime DIRECTORIES ${core_runtime} framework/attributes/storage
  USES engine framework_attributes)
add_module(framework_lockstep OPTIMIZED DIRECTORIES framework/realtime/lockstep framework/realtime/transport
  USES framework_runtime framework_interfaces)
add_module(framework_scripts DIRECTORIES framework/scripts USES framework_events framework_runtime)
add_module(framework_gui DIRECTORIES framework/gui USES framework_scripts)
add_module(framework_map DIRECTORIES framework/map USES framework_events framework_runtime)
# These call each other through the interfaces that their installers bind.
add_module(framework_online DIRECTORIES framework/backend framework/realtime framework/services
  EXCEPT framework/realtime/lockstep framework/realtime/transport
  USES framework_gui framework_lockstep
  LIBRARIES OpenSSL::Crypto ZLIB::ZLIB)
add_module(framework_social DIRECTORIES framework/social EXCEPT framework/social/members USES framework_online)
add_module(framework USES framework_map framework_social)

# ---- game: the configuration and the battle's rules, which run without scene, interface and network

add_module(game_configuration OPTIMIZED DIRECTORIES game/model game/persistence game/utils
  USES framework_interfaces
  LIBRARIES OpenSSL::Crypto ZLIB::ZLIB)
add_module(battle OPTIMIZED DIRECTORIES game/battle/sim game/battle/units
  USES game_configuration
  LIBRARIES OpenSSL::Crypto)

# ---- game: events and commands, the player's state, and a battle's commands

# An event is named once, where it is declared: the build finds it there and registers its name.
file(GLOB event_headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} game/events/*.h)
add_custom_command(
  OUTPUT generated/GameEvents.cpp
  COMMAND Python3::Interpreter tools/list_events ${CMAKE_BINARY_DIR}/generated/GameEvents.cpp ${event_headers}
  DEPENDS ${event_headers} tools/list_events
  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  VERBATIM)
add_module(game_events DIRECTORIES game/events
  SOURCES ${CMAKE_BINARY_DIR}/generated/GameEvents.cpp
  USES game_configuration framework_events)
add_module(game_player DIRECTORIES game/commands game/player USES game_events)
add_module(battle_net OPTIMIZED DIRECTORIES game/battle/net EXCEPT game/battle/net/live
  USES battle game_events framework_lockstep)

# ---- the practice backend

add_module(server DIRECTORIES server EXCEPT server/main
  USES battle_net framework_online
  LIBRARIES SQLite::SQLite3 OpenSSL::Crypto)

# ---- game: services, matches, figures, and what all screens are made of

add_module(game_assets DIRECTORIES game/assets USES game_configuration framework_map)
add_module(game_services DIRECTORIES game/services game/tracking USES game_assets game_player framework_online)
add_module(game_creatures DIRECTORIES game/creatures USES game_services)
add_module(battle_live DIRECTORIES game/battle/net/live USES battle_net game_creatures)
add_module(game_ui DIRECTORIES game/ui USES game_creatures)

# ---- game: the home map

add_module(game_hud DIRECTORIES game/hud USES game_ui)
add_module(game_popups DIRECTORIES game/popups USES game_hud framework_social)
add_module(game_map DIRECTORIES game/map USES game_popups)

# ---- game: the battle

add_module(battle_scene DIRECTORIES game/battle
  EXCEPT game/battle/net game/battle/screen game/battle/sim game/battle/units
  USES battle_live game_ui)
add_module(battle_screen DIRECTORIES game/battle/screen USES battle_scene)

# ---- game: the screens over the map

add_module(game_rewards DIRECTORIES game/rewards USES game_map)
add_module(game_shop DIRECTORIES game/shop USES game_rewards)
add_module(game_leagues DIRECTORIES game/leagues USES battle_screen game_rewards)
add_module(game_cards DIRECTORIES game/cards USES game_leagues)
add_module(game_tutorials DIRECTORIES game/tutorials USES battle_scene game_rewards)
add_module(game_social DIRECTORIES game/social USES game_leagues game_shop game_tutorials)
add_module(game_goals DIRECTORIES game/goals USES game_social)

# ---- game: the start-up, which makes all of it

add_module(game DIRECTORIES game/boot USES battle_screen game_cards game_goals)

# ---- the client, which `main` and the walks run

add_module(client_app DIRECTORIES client EXCEPT client/Main.cpp USES game server engine_window)

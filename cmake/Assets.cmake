# The programs load their assets from the directory "assets" beside them. It holds links to the files of the
# repository, so that an edited file needs no build, and the files that the build makes from them.

set(built_assets ${CMAKE_BINARY_DIR}/assets)

add_program(studio WITHOUT_ASSETS DIRECTORIES tools/studio USES engine_window)

set(make_assets Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/assets make ${CMAKE_BINARY_DIR})
# Ninja begins custom targets last, when most cores have nothing left to do.
add_custom_command(TARGET studio POST_BUILD COMMAND ${make_assets} VERBATIM)
# It runs with every build and finds out by itself what has changed, so that a new file needs no configuring.
add_custom_target(made_assets
  COMMAND ${make_assets}
  BYPRODUCTS assets/json/localBundlesJsonKiva.json
  DEPENDS studio
  COMMENT "Making atlases, bundles, portraits and sounds"
  VERBATIM)

file(GLOB_RECURSE tables CONFIGURE_DEPENDS assets/practice/tables/*.csv assets/localization/*.json tools/gamedata/*.py)
file(GLOB texts CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/assets/localization assets/localization/*.json)
list(TRANSFORM texts PREPEND assets/texts/)
# A file that has gone makes nothing newer, but this list.
file(CONFIGURE OUTPUT tables.txt CONTENT "${tables}")
add_custom_command(
  OUTPUT assets/practice/gamedata.json assets/practice/backend.json ${texts}
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/gamedata ${built_assets}
  DEPENDS ${tables} ${CMAKE_BINARY_DIR}/tables.txt ${built_assets}/json/localBundlesJsonKiva.json
  COMMENT "Writing the practice configuration and the texts"
  VERBATIM)

add_custom_target(assets DEPENDS ${built_assets}/practice/gamedata.json)
add_dependencies(assets made_assets)

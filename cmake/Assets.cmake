# The programs load their assets from the directory "assets" beside them. It holds links to the files of the
# repository, so that an edited file needs no build, and the files that the build makes from them.

set(built_assets ${CMAKE_BINARY_DIR}/assets)

add_custom_target(linked_assets
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/link_assets ${CMAKE_SOURCE_DIR}/assets ${built_assets})

file(GLOB_RECURSE shapes CONFIGURE_DEPENDS assets/pictures/*.svg)
add_custom_command(
  OUTPUT assets/atlases/interface.json
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/atlases ${built_assets}/atlases
  DEPENDS ${shapes} tools/atlases assets/palette.json
  COMMENT "Drawing the atlases")

file(GLOB_RECURSE tables CONFIGURE_DEPENDS assets/practice/tables/*.csv tools/gamedata/*.py)
add_custom_command(
  OUTPUT assets/practice/gamedata.json assets/practice/backend.json assets/practice/texts/en.json
  COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tools/gamedata ${built_assets}/practice
  DEPENDS ${tables}
  COMMENT "Writing the practice configuration")

add_custom_target(assets DEPENDS ${built_assets}/atlases/interface.json ${built_assets}/practice/gamedata.json)
add_dependencies(assets linked_assets)

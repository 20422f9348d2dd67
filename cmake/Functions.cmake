# How modules, programs and tests are declared.

include(GoogleTest)

get_directory_property(common_options COMPILE_OPTIONS)
get_directory_property(common_definitions COMPILE_DEFINITIONS)

# add_precompiled_header(<name> <header> [<option>...])
# Makes a precompiled header that targets share with use_precompiled_header.
function(add_precompiled_header name header)
  add_library(${name} OBJECT cmake/Precompiled.cpp)
  target_compile_options(${name} PRIVATE ${ARGN})
  # Named by its place in the include path, so that the generated header is alike in every work tree.
  target_precompile_headers(${name} PRIVATE <${header}>)
  # Compilers write different bytes each time. For ccache, this digest of the input stands for them.
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${header})
  file(SHA256 ${CMAKE_SOURCE_DIR}/${header} digest)
  string(SHA256 digest "${digest} ${CMAKE_CXX_COMPILER_ID} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE}
    ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_DEBUG} ${CMAKE_CXX_FLAGS_RELEASE} ${common_options}
    ${common_definitions} ${ARGN}")
  foreach(extension gch pch)
    file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.${extension}.sum ${digest})
  endforeach()
endfunction()

# use_precompiled_header(<target> <name>) also gives the target the options that the header was compiled with.
function(use_precompiled_header target name)
  target_precompile_headers(${target} REUSE_FROM ${name})
  target_compile_options(${target} PRIVATE $<TARGET_PROPERTY:${name},COMPILE_OPTIONS>)
endfunction()

add_precompiled_header(standard_headers cmake/Standard.h)
add_precompiled_header(test_headers cmake/Tests.h)
target_link_libraries(test_headers PRIVATE GTest::gmock)
# Optimising takes the compiler longer. A debug build does it only where the tests spend their time.
if(CMAKE_BUILD_TYPE STREQUAL "Debug")
  add_precompiled_header(optimized_headers cmake/Standard.h -O1)
  set(optimized_headers optimized_headers)
else()
  set(optimized_headers standard_headers)
endif()

# find_sources(<variable> <directories> <except>) finds the .cpp files in and below the directories.
function(find_sources variable directories except)
  set(sources "")
  if(directories)
    list(TRANSFORM directories APPEND /*.cpp)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${directories})
  endif()
  foreach(path ${except})
    list(FILTER sources EXCLUDE REGEX "^${path}(/|$)")
  endforeach()
  set(${variable} ${sources} PARENT_SCOPE)
endfunction()

# add_module(<name> [OPTIMIZED] DIRECTORIES <directory>... [EXCEPT <path>...] [SOURCES <file>...]
#            [USES <module>...] [LIBRARIES <library>...])
#
# The sources become the object library <name>_objects: a static library would drop the components that only
# register themselves. A program that uses <name> gets those objects, and all that the module uses in turn.
# The headers of LIBRARIES are seen by the module's own sources only.
function(add_module name)
  cmake_parse_arguments(PARSE_ARGV 1 arg OPTIMIZED "" "DIRECTORIES;EXCEPT;SOURCES;USES;LIBRARIES")
  add_library(${name} INTERFACE)
  target_link_libraries(${name} INTERFACE ${arg_USES})
  string(REPLACE ";" " " line "${name}:${arg_DIRECTORIES}:${arg_USES}")
  set_property(GLOBAL APPEND_STRING PROPERTY modules "${line}\n")

  find_sources(sources "${arg_DIRECTORIES}" "${arg_EXCEPT}")
  if(NOT sources AND NOT arg_SOURCES)
    return()
  endif()
  add_library(${name}_objects OBJECT ${sources} ${arg_SOURCES})
  target_sources(${name} INTERFACE $<TARGET_OBJECTS:${name}_objects>)
  if(arg_OPTIMIZED)
    use_precompiled_header(${name}_objects ${optimized_headers})
  else()
    use_precompiled_header(${name}_objects standard_headers)
  endif()
  foreach(library ${arg_LIBRARIES})
    target_link_libraries(${name}_objects PRIVATE ${library})
    target_link_libraries(${name} INTERFACE $<LINK_ONLY:${library}>)
  endforeach()
endfunction()

# add_program(<name> [EXCLUDE_FROM_ALL] [WITHOUT_ASSETS] [HEADERS <precompiled header>] DIRECTORIES <directory>...
#             [EXCEPT <path>...] [SOURCES <file>...] USES <module or library>...)
#
# Building a program also builds the assets that it loads. The tools that make assets are WITHOUT_ASSETS.
function(add_program name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "EXCLUDE_FROM_ALL;WITHOUT_ASSETS" HEADERS "DIRECTORIES;EXCEPT;SOURCES;USES")
  if(NOT arg_HEADERS)
    set(arg_HEADERS standard_headers)
  endif()
  find_sources(sources "${arg_DIRECTORIES}" "${arg_EXCEPT}")
  add_executable(${name} ${sources} ${arg_SOURCES})
  set_target_properties(${name} PROPERTIES EXCLUDE_FROM_ALL ${arg_EXCLUDE_FROM_ALL})
  use_precompiled_header(${name} ${arg_HEADERS})
  target_link_libraries(${name} PRIVATE ${arg_USES})
  if(NOT arg_WITHOUT_ASSETS)
    add_dependencies(${name} assets)
  endif()
endfunction()

# add_test_program(<name> DIRECTORIES <directory>... [EXCEPT ...] [SOURCES ...] USES <module>...)
# Builds tests_<name> and gives its cases to CTest as "<name>.<suite>.<case>". With the sanitizers, starting the
# program takes longer than most cases, so there "<name>.part<n>" runs many of them in one go; see ./test.
function(add_test_program name)
  add_program(tests_${name} HEADERS test_headers ${ARGN})
  target_link_libraries(tests_${name} PRIVATE GTest::gmock GTest::gtest_main)
  gtest_discover_tests(tests_${name} TEST_PREFIX ${name}. DISCOVERY_TIMEOUT 120
                       PROPERTIES TIMEOUT 600 LABELS case)
  if(SANITIZE)
    foreach(part RANGE 7)
      add_test(NAME ${name}.part${part} COMMAND tests_${name})
      set_tests_properties(${name}.part${part} PROPERTIES TIMEOUT 1800 LABELS part
                           ENVIRONMENT "GTEST_TOTAL_SHARDS=8;GTEST_SHARD_INDEX=${part}")
    endforeach()
  endif()
endfunction()

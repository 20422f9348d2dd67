# A room of the house is an object library: components that only register themselves
# would be dropped from a static one. Sources are found by folder.

set(ROOMS "")

add_library(standard_headers OBJECT cmake/Standard.cpp)
target_precompile_headers(standard_headers PRIVATE cmake/Standard.h)

# room(<name> <folder>...) adds a room if its folders hold sources.
function(room name)
  set(sources "")
  foreach(folder ${ARGN})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  if(sources)
    add_library(${name} OBJECT ${sources})
    target_precompile_headers(${name} REUSE_FROM standard_headers)
    set(ROOMS ${ROOMS} ${name} PARENT_SCOPE)
  endif()
endfunction()

# furnish(<program>) gives a program every room and library.
function(furnish program)
  target_precompile_headers(${program} REUSE_FROM standard_headers)
  target_link_libraries(${program} PRIVATE ${ROOMS} ${LIBRARIES})
endfunction()

# test_program(<name> <folder>...) builds tests_<name> and gives its cases to ctest as "<name>.<case>".
function(test_program name)
  set(sources "")
  foreach(folder ${ARGN})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  if(sources)
    add_executable(tests_${name} ${sources})
    furnish(tests_${name})
    target_link_libraries(tests_${name} PRIVATE gtest gmock gtest_main)
    gtest_discover_tests(tests_${name} TEST_PREFIX ${name}. DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 600)
  endif()
endfunction()

include(GoogleTest)

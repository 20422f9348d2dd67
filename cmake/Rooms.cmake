# A room of the house is an object library: components that only register themselves
# would be dropped from a static one. Sources are found by folder.

set(ROOMS "")

add_library(standard_headers OBJECT cmake/Standard.cpp)
# Named by its place among the include folders, so that the generated header is alike in every work tree.
target_precompile_headers(standard_headers PRIVATE <cmake/Standard.h>)
# Compilers write different bytes at each precompiling. For ccache this digest of what goes in stands for them.
get_directory_property(options COMPILE_OPTIONS)
get_directory_property(definitions COMPILE_DEFINITIONS)
file(SHA256 ${CMAKE_SOURCE_DIR}/cmake/Standard.h header)
string(SHA256 ingredients "${header} ${CMAKE_CXX_COMPILER_ID} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE}
  ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_DEBUG} ${CMAKE_CXX_FLAGS_RELEASE} ${options} ${definitions}")
foreach(extension gch pch)
  file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/standard_headers.dir/cmake_pch.hxx.${extension}.sum ${ingredients})
endforeach()
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/cmake/Standard.h)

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

# A room of the house is an object library: components that only register themselves
# would be dropped from a static one. Sources are found by folder.

set(ROOMS "")

get_directory_property(options COMPILE_OPTIONS)
get_directory_property(definitions COMPILE_DEFINITIONS)

# precompile(<name> <header>) makes a precompiled header that targets share with REUSE_FROM <name>.
function(precompile name header)
  add_library(${name} OBJECT cmake/Precompiled.cpp)
  # Named by its place among the include folders, so that the generated header is alike in every work tree.
  target_precompile_headers(${name} PRIVATE <${header}>)
  # Compilers write different bytes at each precompiling. For ccache this digest of what goes in stands for them.
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${header})
  file(SHA256 ${CMAKE_SOURCE_DIR}/${header} digest)
  string(SHA256 digest "${digest} ${CMAKE_CXX_COMPILER_ID} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE}
    ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_DEBUG} ${CMAKE_CXX_FLAGS_RELEASE} ${options} ${definitions}")
  foreach(extension gch pch)
    file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.${extension}.sum ${digest})
  endforeach()
endfunction()

precompile(standard_headers cmake/Standard.h)
precompile(test_headers cmake/Tests.h)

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

# furnish(<program> <headers>) gives a program every room and library.
function(furnish program headers)
  target_precompile_headers(${program} REUSE_FROM ${headers})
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
    furnish(tests_${name} test_headers)
    target_link_libraries(tests_${name} PRIVATE gtest gmock gtest_main)
    gtest_discover_tests(tests_${name} TEST_PREFIX ${name}. DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 600)
  endif()
endfunction()

include(GoogleTest)

# The libraries that the project calls. tools/packages installs them.

find_package(PkgConfig REQUIRED)
find_package(Boost 1.81 REQUIRED CONFIG)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(SQLite3 REQUIRED)
find_package(Freetype REQUIRED)
find_package(GTest REQUIRED CONFIG)
find_package(benchmark REQUIRED)
find_package(Python3 REQUIRED COMPONENTS Interpreter)

pkg_check_modules(RapidJSON REQUIRED IMPORTED_TARGET RapidJSON)
pkg_check_modules(ENet REQUIRED IMPORTED_TARGET libenet)
pkg_check_modules(HarfBuzz REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(FriBidi REQUIRED IMPORTED_TARGET fribidi)
pkg_check_modules(OpenGL REQUIRED IMPORTED_TARGET gl egl)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(SDL2_image REQUIRED IMPORTED_TARGET SDL2_image)
pkg_check_modules(SDL2_mixer REQUIRED IMPORTED_TARGET SDL2_mixer)
# SDL's feature macros are on by default, and repeating them would invalidate the precompiled header.
set_property(TARGET PkgConfig::SDL2 PkgConfig::SDL2_image PkgConfig::SDL2_mixer PROPERTY INTERFACE_COMPILE_OPTIONS "")

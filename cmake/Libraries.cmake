# The libraries of the system, behind one name. Their headers stay inside the folders that use them.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(box2d REQUIRED)
find_package(TBB REQUIRED)
find_package(fmt REQUIRED)
find_package(spdlog REQUIRED)
pkg_check_modules(SYSTEM REQUIRED IMPORTED_TARGET
  sdl2 glesv2 egl freetype2 vorbisfile libpng nlohmann_json libutf8proc)

# Only tests and measurements need these.
find_package(GTest QUIET)
find_package(benchmark QUIET)

add_library(libraries INTERFACE)
target_link_libraries(libraries INTERFACE PkgConfig::SYSTEM box2d::box2d TBB::tbb fmt::fmt spdlog::spdlog Threads::Threads)

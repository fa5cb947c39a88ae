# The libraries that each engine folder keeps behind its own headers: libraries_<folder>.
# The packages they come from are listed in tools/setup.sh.

find_package(PkgConfig REQUIRED)
foreach(module glm nlohmann_json bullet sdl2 epoxy egl freetype2 harfbuzz fontconfig stb openal)
    pkg_check_modules(${module} REQUIRED IMPORTED_TARGET ${module})
endforeach()

find_path(RECAST_INCLUDE Recast.h PATH_SUFFIXES recastnavigation REQUIRED)
find_library(RECAST_LIBRARY Recast REQUIRED)
find_library(DETOUR_LIBRARY Detour REQUIRED)
add_library(recast INTERFACE)
target_include_directories(recast SYSTEM INTERFACE ${RECAST_INCLUDE})
target_link_libraries(recast INTERFACE ${RECAST_LIBRARY} ${DETOUR_LIBRARY})

# REQUIRED or QUIET: who only plays doesn't need them.
find_package(GTest ${TEST_LIBRARIES})
find_package(benchmark ${TEST_LIBRARIES})

set(libraries_core PkgConfig::nlohmann_json)
set(libraries_physics PkgConfig::bullet)
set(libraries_navigation recast)
set(libraries_render
    PkgConfig::sdl2 PkgConfig::epoxy PkgConfig::egl PkgConfig::freetype2 PkgConfig::fontconfig
    PkgConfig::stb)
set(libraries_ui PkgConfig::freetype2 PkgConfig::harfbuzz PkgConfig::fontconfig)
set(libraries_input PkgConfig::sdl2)
set(libraries_audio PkgConfig::openal PkgConfig::sdl2 PkgConfig::stb)

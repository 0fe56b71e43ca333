# The assets without which the game doesn't start: those that the project's history knows, or all that lie there where it has
# none. A file that got lost is missed by the next build as well.
set(list ${CMAKE_BINARY_DIR}/AssetFiles.inc)
set(index)
find_package(Git QUIET)
if(GIT_FOUND)
  execute_process(COMMAND ${GIT_EXECUTABLE} rev-parse --git-path index WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    OUTPUT_VARIABLE index OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
  get_filename_component(index "${index}" ABSOLUTE BASE_DIR ${CMAKE_SOURCE_DIR})
  if(NOT EXISTS "${index}" OR IS_DIRECTORY "${index}")
    set(index)
  endif()
endif()
add_custom_command(OUTPUT ${list} DEPENDS ${index} ${CMAKE_SOURCE_DIR}/cmake/asset_files.sh VERBATIM WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMAND cmake/asset_files.sh ${list})
target_sources(program PRIVATE ${list})
target_include_directories(program PRIVATE ${CMAKE_BINARY_DIR})

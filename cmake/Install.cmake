# What a package of the game holds. The program looks for its assets in the share/ beside or above it (engine/core/Assets.cpp).
include(GNUInstallDirs)
install(TARGETS marrowvane)
install(DIRECTORY assets DESTINATION share/marrowvane PATTERN README.md EXCLUDE)
install(CODE "execute_process(COMMAND \"${CMAKE_SOURCE_DIR}/cmake/shorten.sh\" \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/share/marrowvane/assets/Fonts\" COMMAND_ERROR_IS_FATAL ANY)")
install(FILES cmake/package/marrowvane.desktop DESTINATION share/applications)
install(FILES cmake/package/marrowvane.metainfo.xml DESTINATION share/metainfo)
install(FILES cmake/package/marrowvane.6 DESTINATION share/man/man6)
install(FILES assets/Art/icon.png DESTINATION share/icons/hicolor/256x256/apps RENAME marrowvane.png)

# The settings say which build it is: how many changes there were before it. Sources without their history don't know.
find_package(Git QUIET)
if(GIT_FOUND)
  execute_process(COMMAND ${GIT_EXECUTABLE} rev-parse --git-path logs/HEAD WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    OUTPUT_VARIABLE changes OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
  get_filename_component(changes "${changes}" ABSOLUTE BASE_DIR ${CMAKE_SOURCE_DIR})
  if(EXISTS "${changes}" AND NOT IS_DIRECTORY "${changes}")
    set(stamp ${CMAKE_SOURCE_DIR}/assets/BuildStamp.txt)
    add_custom_command(OUTPUT ${stamp} DEPENDS ${changes} VERBATIM WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
      COMMAND sh -c "echo build=$(\"$1\" rev-list --count HEAD) >\"$2\"" stamp ${GIT_EXECUTABLE} ${stamp})
    add_custom_target(stamp DEPENDS ${stamp})
    add_dependencies(marrowvane stamp)
  endif()
endif()

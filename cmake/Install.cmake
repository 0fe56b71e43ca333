# What a package of the game holds. The program looks for its assets in the share/ beside or above it (engine/core/Assets.cpp).
include(GNUInstallDirs)
install(TARGETS marrowvane)
install(DIRECTORY assets DESTINATION share/marrowvane)
install(FILES cmake/marrowvane.desktop DESTINATION share/applications)
install(FILES assets/Art/icon.png DESTINATION share/icons/hicolor/256x256/apps RENAME marrowvane.png)

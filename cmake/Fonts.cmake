# Fonts come with installed packages and not with the sources. Without them every text would be a row of boxes.
if(NOT EXISTS ${CMAKE_SOURCE_DIR}/assets/Credits/licenses_mobile.txt)
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/cmake/collect.sh RESULT_VARIABLE failed ERROR_VARIABLE reason)
  if(failed)
    message(FATAL_ERROR "The game has no fonts yet. ${reason}")
  endif()
endif()

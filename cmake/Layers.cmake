# The rooms of the house, from the ground up. A file includes from its own room and from those before it.
set(VIEWER_ROOMS libs regex core document render animation view files frame panes dialogs control)

add_custom_target(check_includes ALL
  COMMAND ${CMAKE_COMMAND} -DROOT=${CMAKE_SOURCE_DIR} "-DROOMS=platform;${VIEWER_ROOMS};app"
          -P ${CMAKE_SOURCE_DIR}/cmake/CheckIncludes.cmake
  VERBATIM)

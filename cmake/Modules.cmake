# add_module(NAME USES library...): a static library of every source below src/NAME.
function(add_module name)
  cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${name}/*.cpp)
  in_batches(sources ${sources_in_batch})
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ROOM_USES})

  # What the room may include: itself, and whatever the rooms that it uses may.
  get_property(rooms GLOBAL PROPERTY ROOMS)
  set(seen ${name})
  foreach(used ${ROOM_USES})
    if(used IN_LIST rooms)
      get_property(seenByUsed GLOBAL PROPERTY ROOMS_SEEN_BY_${used})
      list(APPEND seen ${seenByUsed})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES seen)
  set_property(GLOBAL APPEND PROPERTY ROOMS ${name})
  set_property(GLOBAL PROPERTY ROOMS_SEEN_BY_${name} ${seen})
endfunction()

# A test that fails on an include which the graph of rooms doesn't allow, or a folder of sources that is no room.
function(check_includes)
  get_property(rooms GLOBAL PROPERTY ROOMS)
  set(graph "set(rooms ${rooms})\n")
  foreach(room ${rooms})
    get_property(seen GLOBAL PROPERTY ROOMS_SEEN_BY_${room})
    string(APPEND graph "set(seen_by_${room} ${seen})\n")
  endforeach()
  file(WRITE ${PROJECT_BINARY_DIR}/rooms.cmake "${graph}")
  add_test(NAME includes COMMAND ${CMAKE_COMMAND}
    -D GRAPH=${PROJECT_BINARY_DIR}/rooms.cmake -D SOURCES=${PROJECT_SOURCE_DIR}/src
    -P ${PROJECT_SOURCE_DIR}/cmake/CheckDoors.cmake)
endfunction()

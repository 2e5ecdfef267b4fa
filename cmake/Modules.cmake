# add_module(NAME USES library...): a static library of every source below src/NAME.
function(add_module name)
  cmake_parse_arguments(MODULE "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${name}/*.cpp)
  in_batches(sources ${sources_in_batch})
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${MODULE_USES})

  # A module may include its own headers, those of the modules it uses, and what those may include.
  get_property(modules GLOBAL PROPERTY MODULES)
  set(seen ${name})
  foreach(used ${MODULE_USES})
    if(used IN_LIST modules)
      get_property(seenByUsed GLOBAL PROPERTY MODULES_SEEN_BY_${used})
      list(APPEND seen ${seenByUsed})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES seen)
  set_property(GLOBAL APPEND PROPERTY MODULES ${name})
  set_property(GLOBAL PROPERTY MODULES_SEEN_BY_${name} ${seen})
endfunction()

# Adds a test that fails if a source includes a header of a module that it may not use, or if a folder is no module.
function(check_includes)
  get_property(modules GLOBAL PROPERTY MODULES)
  set(graph "set(modules ${modules})\n")
  foreach(module ${modules})
    get_property(seen GLOBAL PROPERTY MODULES_SEEN_BY_${module})
    string(APPEND graph "set(seen_by_${module} ${seen})\n")
  endforeach()
  file(WRITE ${PROJECT_BINARY_DIR}/modules.cmake "${graph}")
  add_test(NAME includes COMMAND ${CMAKE_COMMAND}
    -D GRAPH=${PROJECT_BINARY_DIR}/modules.cmake -D SOURCES=${PROJECT_SOURCE_DIR}/src
    -P ${PROJECT_SOURCE_DIR}/cmake/CheckIncludes.cmake)
endfunction()

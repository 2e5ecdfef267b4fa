# What the game shows and plays is made from `art` whenever something there has changed.
file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/art/*)
file(GLOB sounds CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/art/sounds/*.json)
list(REMOVE_ITEM pictures ${sounds})
set(baked ${PROJECT_BINARY_DIR}/content)

add_custom_command(OUTPUT ${baked}/sprites.bin
  COMMAND bake pictures ${PROJECT_SOURCE_DIR}/art ${baked}
  DEPENDS bake ${pictures}
  COMMENT "Baking the pictures")
add_custom_command(OUTPUT ${baked}/sounds.baked
  COMMAND bake sounds ${PROJECT_SOURCE_DIR}/art ${baked}
  COMMAND ${CMAKE_COMMAND} -E touch ${baked}/sounds.baked
  DEPENDS bake ${sounds}
  COMMENT "Baking the sounds")
add_custom_target(art ALL DEPENDS ${baked}/sprites.bin ${baked}/sounds.baked)
add_dependencies(warren art)

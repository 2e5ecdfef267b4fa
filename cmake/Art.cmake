# What the game shows and plays is made from `art` whenever something there has changed.
file(GLOB_RECURSE art CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/art/*)
set(baked ${PROJECT_BINARY_DIR}/content/sprites.bin)
add_custom_command(OUTPUT ${baked}
  COMMAND bake ${PROJECT_SOURCE_DIR}/art ${PROJECT_BINARY_DIR}/content
  DEPENDS bake ${art}
  COMMENT "Baking the art")
add_custom_target(art ALL DEPENDS ${baked})

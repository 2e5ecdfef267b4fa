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

# What the program shows without a backend is what a new backend answers.
file(GLOB_RECURSE backendContent CONFIGURE_DEPENDS
  ${PROJECT_SOURCE_DIR}/content/backend/* ${PROJECT_SOURCE_DIR}/content/levels/*)
add_custom_command(OUTPUT ${baked}/data/http_cache.bytes
  COMMAND ${CMAKE_COMMAND} -E rm -f ${baked}/data/http_cache.bytes
  COMMAND shippedcache ${baked}
  DEPENDS shippedcache ${backendContent} ${PROJECT_SOURCE_DIR}/content/catalogue.json
  COMMENT "Asking for the answers that ship")

add_custom_target(art ALL DEPENDS ${baked}/sprites.bin ${baked}/sounds.baked ${baked}/data/http_cache.bytes)

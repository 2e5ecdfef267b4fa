# Converts the pictures and sounds in `art` to the game's formats when one of them has changed.
file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/art/*.svg ${PROJECT_SOURCE_DIR}/art/*.json)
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
add_custom_command(OUTPUT ${baked}/warren.png
  COMMAND bake icon ${PROJECT_SOURCE_DIR}/content/warren.svg ${baked}/warren.png
  DEPENDS bake ${PROJECT_SOURCE_DIR}/content/warren.svg
  COMMENT "Baking the icon")
add_custom_target(sprites ALL DEPENDS ${baked}/sprites.bin ${baked}/warren.png)
add_custom_target(art ALL DEPENDS ${baked}/sounds.baked)
add_dependencies(art sprites)

# Building only one of these programs updates the pictures it shows.
foreach(program warren workbench pages)
  add_dependencies(${program} art)
endforeach()
foreach(program gallery simulate)
  add_dependencies(${program} sprites)
endforeach()

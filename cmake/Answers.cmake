# The backend's responses for a new player ship with the game. They are created from its content.
file(GLOB_RECURSE answered CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/content/*.json)
set(answers ${PROJECT_BINARY_DIR}/content/data/http_cache.bytes)
add_custom_command(OUTPUT ${answers}
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${PROJECT_BINARY_DIR}/answers_data
  COMMAND answers ${PROJECT_BINARY_DIR}/content ${PROJECT_BINARY_DIR}/answers_data
  DEPENDS answers ${answered}
  COMMENT "Creating the responses that ship with the game")
add_custom_target(shipped_answers ALL DEPENDS ${answers})
add_dependencies(art shipped_answers) # running the game needs both

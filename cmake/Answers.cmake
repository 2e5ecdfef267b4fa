# The answers of the backend that ship with the game follow its content.
file(GLOB_RECURSE answered CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/content/*.json)
set(answers ${PROJECT_BINARY_DIR}/content/data/http_cache.bytes)
add_custom_command(OUTPUT ${answers}
  COMMAND ${CMAKE_COMMAND} -E rm -rf ${PROJECT_BINARY_DIR}/answers_data
  COMMAND answers ${PROJECT_BINARY_DIR}/content ${PROJECT_BINARY_DIR}/answers_data
  DEPENDS answers ${answered}
  COMMENT "Asking for the answers that ship with the game")
add_custom_target(shipped_answers ALL DEPENDS ${answers})
add_dependencies(art shipped_answers) # whoever wants to run the game asks for the art

# The names and texts of the messages, compiled into records/.
set(message_tool ${CMAKE_SOURCE_DIR}/tools/messages/make_messages.py)
set(message_headers ${GENERATED}/message_names.h ${GENERATED}/message_sections.h)
add_custom_command(
  OUTPUT ${message_headers}
  COMMAND ${Python3_EXECUTABLE} ${message_tool} ${CMAKE_SOURCE_DIR}/catalogue/messages.txt ${GENERATED}
  DEPENDS ${message_tool} ${CMAKE_SOURCE_DIR}/catalogue/messages.txt
  COMMENT "Messages"
  VERBATIM)
add_custom_target(message_tables DEPENDS ${message_headers})
add_dependencies(product_data message_tables)

# The names and texts of the messages, compiled into records/.
generate_product_data(message_tables "Messages"
  SCRIPT messages/make_messages.py
  ARGUMENTS ${CATALOGUE}/messages.txt ${GENERATED}
  TABLES messages.txt
  INTO ${GENERATED}
  FILES message_names.h message_sections.h)

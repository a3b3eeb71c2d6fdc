# Help texts of the data folder.
set(help_files ${DATA_FOLDER}/DRAV1.HL1 ${DATA_FOLDER}/DRAV1.HL2)
add_custom_command(
  OUTPUT ${help_files}
  COMMAND ${Python3_EXECUTABLE} -B ${CMAKE_SOURCE_DIR}/tools/help/make_help.py ${CMAKE_SOURCE_DIR}/catalogue ${DATA_FOLDER}
  DEPENDS ${CMAKE_SOURCE_DIR}/tools/help/make_help.py ${CMAKE_SOURCE_DIR}/catalogue/help.txt
  COMMENT "Help texts")
add_custom_target(help_texts DEPENDS ${help_files})
add_dependencies(product_data help_texts)

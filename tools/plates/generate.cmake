# The plate files of the data folder.
set(plate_tool ${CMAKE_SOURCE_DIR}/tools/plates/make_plate_data.py)
set(plate_files ${DATA_FOLDER}/THLIMITS.BNR ${DATA_FOLDER}/REFCORR.BNR)
add_custom_command(
  OUTPUT ${plate_files}
  COMMAND ${Python3_EXECUTABLE} ${plate_tool} ${CMAKE_SOURCE_DIR}/catalogue/plates.txt ${DATA_FOLDER}
  DEPENDS ${plate_tool} ${CMAKE_SOURCE_DIR}/catalogue/plates.txt
  COMMENT "Plate data"
  VERBATIM)
add_custom_target(plate_data DEPENDS ${plate_files})
add_dependencies(product_data plate_data)

# The fluid database of the plate library.
set(plate_fluid_tool ${CMAKE_SOURCE_DIR}/tools/plate_fluids/make_plate_fluids.py)
add_custom_command(
  OUTPUT ${DATA_FOLDER}/FL_DATA.BNR
  COMMAND ${Python3_EXECUTABLE} ${plate_fluid_tool} ${CMAKE_SOURCE_DIR}/catalogue/plate_fluids.txt
          ${DATA_FOLDER}/FL_DATA.BNR
  DEPENDS ${plate_fluid_tool} ${CMAKE_SOURCE_DIR}/catalogue/plate_fluids.txt
  COMMENT "Fluids of the plate library"
  VERBATIM)
add_custom_target(plate_fluid_data DEPENDS ${DATA_FOLDER}/FL_DATA.BNR)
add_dependencies(product_data plate_fluid_data)

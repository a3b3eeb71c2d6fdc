# Exchanger geometry and package data of the data folder.
set(exchanger_tool ${CMAKE_SOURCE_DIR}/tools/exchangers)
set(exchanger_files EXCHDATA.II0 EXCHDATA.DA0 EXCHDATA.SS0 TUBEPLAT.IN0 TUBEPLAT.DA0 PIPEDATA.IN0 PIPEDATA.DA0
    PACKAGES.XML)
list(TRANSFORM exchanger_files PREPEND ${DATA_FOLDER}/)
add_custom_command(
  OUTPUT ${exchanger_files}
  COMMAND ${Python3_EXECUTABLE} ${exchanger_tool}/make_exchanger_data.py ${CMAKE_SOURCE_DIR}/catalogue ${DATA_FOLDER}
  DEPENDS ${exchanger_tool}/make_exchanger_data.py ${exchanger_tool}/tube_plates.py
          ${CMAKE_SOURCE_DIR}/catalogue/exchangers.txt ${CMAKE_SOURCE_DIR}/catalogue/packages.txt
  COMMENT "Exchanger data"
  VERBATIM)
add_custom_target(exchanger_data DEPENDS ${exchanger_files})
add_dependencies(product_data exchanger_data)

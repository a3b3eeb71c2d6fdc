# Geometry and efficiency tables of the second brand's screws, compiled into kesto/.
set(kesto_headers ${GENERATED}/kesto_tables.h ${GENERATED}/kesto_efficiencies.h)
add_custom_command(
  OUTPUT ${kesto_headers}
  COMMAND ${CMAKE_COMMAND} -E env PYTHONPATH=${CMAKE_SOURCE_DIR}/tools/curves
          ${Python3_EXECUTABLE} -B ${CMAKE_SOURCE_DIR}/tools/kesto/make_kesto_tables.py ${CMAKE_SOURCE_DIR}/catalogue ${GENERATED}
  DEPENDS ${CMAKE_SOURCE_DIR}/tools/kesto/make_kesto_tables.py ${CMAKE_SOURCE_DIR}/tools/curves/compressor_model.py
          ${CMAKE_SOURCE_DIR}/catalogue/kesto_compressors.txt ${CMAKE_SOURCE_DIR}/catalogue/refrigerants.txt
  COMMENT "Tables of the second brand's screws")
add_custom_target(kesto_tables DEPENDS ${kesto_headers})
add_dependencies(product_data kesto_tables)

# Curve tables of the compressors, compiled into screw/ and piston/.
file(GLOB curve_scripts CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/curves/*.py)
set(curve_tables ${CMAKE_SOURCE_DIR}/catalogue/refrigerants.txt ${CMAKE_SOURCE_DIR}/catalogue/compressor_curves.txt)
set(curve_headers ${GENERATED}/screw_curves.h ${GENERATED}/piston_curves.h)
add_custom_command(
  OUTPUT ${curve_headers}
  COMMAND ${Python3_EXECUTABLE} -B ${CMAKE_SOURCE_DIR}/tools/curves/make_curves.py ${CMAKE_SOURCE_DIR}/catalogue ${GENERATED}
  DEPENDS ${curve_scripts} ${curve_tables}
  COMMENT "Compressor curves")
add_custom_target(compressor_curves DEPENDS ${curve_headers})
add_dependencies(product_data compressor_curves)

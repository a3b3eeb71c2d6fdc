# The refrigerant files R*.DAT and the transport correlations of the second brand's property library, fitted to the
# reference equations. The generator needs compiled folders, so it has a target of its own. It compiles the library's
# equations in: what it fits is what the library computes.
add_library(ruroduru_source STATIC tools/ruroduru/source_fluid.cpp)
target_include_directories(ruroduru_source PUBLIC tools)
target_link_libraries(ruroduru_source PUBLIC reffluid)

set(ruroduru_equations message_box ruroduru_coefficients ruroduru_equation ruroduru_inversions ruroduru_saturation
    start_values)
list(TRANSFORM ruroduru_equations REPLACE ".+" "src/kestofluids/\\0.cpp")
add_executable(make_ruroduru tools/ruroduru/make_ruroduru.cpp tools/ruroduru/fits.cpp ${ruroduru_equations})
target_link_libraries(make_ruroduru ruroduru_source)

# One file stands for all that are made with it.
file(GLOB reference_fluids CONFIGURE_DEPENDS catalogue/fluids/*.fld catalogue/fluids/HMX.BNC)
add_custom_command(
  OUTPUT ${GENERATED}/ruroduru_transport_tables.h ${DATA_FOLDER}/R717.DAT
  COMMAND make_ruroduru ${CATALOGUE} ${DATA_FOLDER} ${GENERATED}
  DEPENDS make_ruroduru ${CATALOGUE}/ruroduru.txt ${reference_fluids}
  COMMENT "RurodUru refrigerant files"
  VERBATIM)
add_custom_target(ruroduru_files ALL DEPENDS ${GENERATED}/ruroduru_transport_tables.h)
add_dependencies(kestofluids ruroduru_files)

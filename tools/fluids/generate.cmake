# Fluid files and mixture file of the reference equations of state: the data folder holds them as they are.
file(GLOB fluid_sources CONFIGURE_DEPENDS ${CATALOGUE}/fluids/*.fld
     ${CATALOGUE}/fluids/HMX.BNC)
set(fluid_files "")
foreach(source ${fluid_sources})
  get_filename_component(name ${source} NAME)
  add_custom_command(
    OUTPUT ${DATA_FOLDER}/${name}
    COMMAND ${CMAKE_COMMAND} -E copy ${source} ${DATA_FOLDER}/${name}
    DEPENDS ${source}
    COMMENT "Fluid data ${name}"
    VERBATIM)
  list(APPEND fluid_files ${DATA_FOLDER}/${name})
endforeach()
add_custom_target(fluid_data DEPENDS ${fluid_files})
add_dependencies(product_data fluid_data)

# Product data: readable tables in catalogue/ become the data folder build/DATA and the compiled-in tables of
# build/generated, each by its own generator in tools/. A generator is one CMake file tools/*/generate.cmake; it adds its
# outputs to the target product_data.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
set(DATA_FOLDER ${CMAKE_BINARY_DIR}/DATA)
set(GENERATED ${CMAKE_BINARY_DIR}/generated)
file(MAKE_DIRECTORY ${DATA_FOLDER} ${GENERATED})
set(CATALOGUE ${CMAKE_SOURCE_DIR}/catalogue)
add_custom_target(product_data ALL)

# Product data that a Python script makes: `target` runs SCRIPT (below tools/) with ARGUMENTS, which writes the FILES of
# the folder INTO from the TABLES of catalogue/. A script imports tools/catalogue.py, the modules beside it and those of
# the folder of tools/ that it USES.
function(generate_product_data target comment)
  cmake_parse_arguments(PARSE_ARGV 2 "" "" "SCRIPT;USES;INTO" "ARGUMENTS;TABLES;FILES")
  set(tools ${CMAKE_SOURCE_DIR}/tools)
  get_filename_component(beside ${_SCRIPT} DIRECTORY)
  file(GLOB modules CONFIGURE_DEPENDS ${tools}/*.py ${tools}/${beside}/*.py ${tools}/${_USES}/*.py)
  list(TRANSFORM _TABLES PREPEND ${CATALOGUE}/)
  list(TRANSFORM _FILES PREPEND ${_INTO}/)
  add_custom_command(
    OUTPUT ${_FILES}
    COMMAND ${CMAKE_COMMAND} -E env PYTHONPATH=${tools}:${tools}/${_USES}
            ${Python3_EXECUTABLE} -B ${tools}/${_SCRIPT} ${_ARGUMENTS}
    DEPENDS ${modules} ${_TABLES}
    COMMENT ${comment}
    VERBATIM)
  add_custom_target(${target} DEPENDS ${_FILES})
  add_dependencies(product_data ${target})
endfunction()

file(GLOB generators CONFIGURE_DEPENDS tools/*/generate.cmake)
foreach(generator ${generators})
  include(${generator})
endforeach()
foreach(folder ${FOLDERS})
  if(TARGET ${folder})
    add_dependencies(${folder} product_data)
  endif()
endforeach()

# Taken as they stand: the page of a package rating, and the first input of the second brand's program.
configure_file(catalogue/kwErrWrn.htm ${DATA_FOLDER}/kwErrWrn.htm COPYONLY)
configure_file(catalogue/KESTO_START.XML ${CMAKE_BINARY_DIR}/KESTO_START.XML COPYONLY)

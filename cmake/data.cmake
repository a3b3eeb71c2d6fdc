# Product data: readable tables in catalogue/ become the data folder build/DATA and the compiled-in tables of
# build/generated, each by its own generator in tools/. A generator is one CMake file tools/*/generate.cmake; it adds its
# outputs to the target product_data.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
set(DATA_FOLDER ${CMAKE_BINARY_DIR}/DATA)
set(GENERATED ${CMAKE_BINARY_DIR}/generated)
file(MAKE_DIRECTORY ${DATA_FOLDER} ${GENERATED})
add_custom_target(product_data ALL)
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

# Tests that meet the shared libraries as an outside program does, from C, C++ and Python.

# A test with the data folder, and with drives inside the build.
function(add_host_test name)
  add_test(NAME ${name} COMMAND ${ARGN})
  set(environment QRCDATA=${DATA_FOLDER}/ QRCROOT=${CMAKE_BINARY_DIR}/host_root)
  set_tests_properties(${name} PROPERTIES ENVIRONMENT "${environment}" TIMEOUT ${TEST_TIME_LIMIT})
endfunction()

function(add_python_test name script)
  add_host_test(${name} ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/${script} ${ARGN})
endfunction()

function(add_host program source)
  add_executable(${program} ${source})
  target_include_directories(${program} PRIVATE . src)
  target_link_libraries(${program} ${ARGN})
endfunction()

set(qhcalc $<TARGET_FILE:qhcalc>)
set(qhcalc_header ${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.h)
add_host(qhcalc_host tests/enginelib/qhcalc_host.c qhcalc m)
add_host(package_host tests/enginelib/package_host.c qhcalc m)
add_host(batch_host examples/batch/host.c qhcalc)
add_host_test(enginelib.called_from_c qhcalc_host)
add_host_test(enginelib.packages_from_c package_host)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/host_pages)
set_property(TEST enginelib.packages_from_c APPEND PROPERTY ENVIRONMENT TMPDIR=${CMAKE_BINARY_DIR}/host_pages)
add_python_test(enginelib.called_from_python enginelib/qhcalc_host.py ${qhcalc})
add_python_test(enginelib.fluids_from_python enginelib/fluids_host.py ${qhcalc_header} ${qhcalc})
add_python_test(enginelib.pages_edited_from_python enginelib/html_host.py ${qhcalc})
add_python_test(enginelib.ruroduru_from_python enginelib/ruroduru_host.py ${qhcalc})
add_python_test(enginelib.packages_from_python enginelib/package_host.py ${qhcalc})
add_python_test(enginelib.batch_hosts enginelib/batch_hosts.py ${CMAKE_SOURCE_DIR}/examples/batch
                $<TARGET_FILE:batch_host> ${qhcalc})
add_python_test(enginelib.exports_and_needs enginelib/library_surface.py ${CMAKE_C_COMPILER} ${qhcalc_header} ${qhcalc}
                $<TARGET_FILE:qhpoll>)

set(plate_input ${CMAKE_SOURCE_DIR}/examples/plate_evaporator.inp)
add_host(hxplate_host tests/hxplate/hxplate_host.c hxplate_shared)
add_host_test(hxplate.called_from_c hxplate_host ${plate_input})
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/hxplate_host_folder)
set_tests_properties(hxplate.called_from_c PROPERTIES WORKING_DIRECTORY ${CMAKE_BINARY_DIR}/hxplate_host_folder)
add_python_test(hxplate.called_from_python hxplate/hxplate_host.py $<TARGET_FILE:hxplate_shared> ${plate_input})

add_host(hxcore_host tests/hosts/hxcore_host.cpp ${CMAKE_DL_LIBS})
add_dependencies(hxcore_host hxcore_library)
add_host_test(hxcore.loaded_by_a_host hxcore_host $<TARGET_FILE:hxcore_library>)
set_tests_properties(hxcore.loaded_by_a_host PROPERTIES
                     WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/tests/hxcore/cards/flooded-ammonia-evaporator)

# The pages are held to the programs: their hosts, commands and jobs run as they stand.
add_python_test(docs.snippets_of_server docs/snippets.py ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR}/docs/server.md)
add_python_test(docs.snippets_of_libraries docs/snippets.py ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR}/docs/libraries.md)
add_python_test(docs.batch_keywords docs/batch_keywords.py ${qhcalc})
add_python_test(docs.jobs docs/pages_test.py ${CMAKE_BINARY_DIR})

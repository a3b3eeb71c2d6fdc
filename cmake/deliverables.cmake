# Programs and shared libraries: each is a list of folders and files of its own.

# The polling server. It needs the whole data folder.
# It exports the property routines as the library does.
add_executable(qhpoll src/poller/main.cpp src/enginelib/exports_refrigerants.cpp
               src/enginelib/exports_reference_fluids.cpp)
target_link_options(qhpoll PRIVATE -Wl,--export-dynamic -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.map)
target_link_libraries(qhpoll poller)
add_dependencies(qhpoll product_data project_files order_files)

# The customer's interface program. Its folder has the name of the program.
add_executable(jkbridge_program src/jkbridge/main.cpp)
target_link_libraries(jkbridge_program jkbridge)
set_target_properties(jkbridge_program PROPERTIES OUTPUT_NAME jkbridge)

# The calculation library for other programs. Its exports stand in src/enginelib/qhcalc.h; nothing else is visible.
set(qhcalc_sources src/enginelib/exports_refrigerants.cpp src/enginelib/exports_reference_fluids.cpp
    src/enginelib/exports_ruroduru.cpp
    src/enginelib/exports_batch.cpp src/enginelib/provide.cpp src/enginelib/library_steps.cpp)
list(APPEND qhcalc_sources src/enginelib/exports_packages.cpp src/enginelib/exports_html.cpp)
add_library(qhcalc SHARED ${qhcalc_sources})
# The plate library as a shared one: it loads reference fluids of its own, and those of this library must stay.
# Its caller, library_steps.cpp, is listed above so that it does not find the static one.
target_link_libraries(qhcalc PRIVATE hxplate_shared enginelib)
target_link_options(qhcalc PRIVATE -Wl,--as-needed -Wl,-z,defs
                    -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.map)
set_target_properties(qhcalc PROPERTIES LINK_DEPENDS ${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.map)

# Outside programs that call it, in C and in Python.
add_executable(qhcalc_host tests/enginelib/qhcalc_host.c)
target_include_directories(qhcalc_host PRIVATE src)
target_link_libraries(qhcalc_host qhcalc m)
add_test(NAME enginelib.called_from_c COMMAND qhcalc_host)
add_test(NAME enginelib.called_from_python
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/qhcalc_host.py $<TARGET_FILE:qhcalc>)
add_test(NAME enginelib.fluids_from_python
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/fluids_host.py
                 ${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.h $<TARGET_FILE:qhcalc>)
add_test(NAME enginelib.pages_edited_from_python
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/html_host.py $<TARGET_FILE:qhcalc>)
add_test(NAME enginelib.ruroduru_from_python
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/ruroduru_host.py $<TARGET_FILE:qhcalc>)
set_tests_properties(enginelib.called_from_c enginelib.called_from_python enginelib.ruroduru_from_python
                     enginelib.fluids_from_python
                     PROPERTIES ENVIRONMENT "QRCDATA=${DATA_FOLDER}/;QRCROOT=${CMAKE_BINARY_DIR}/host_root" TIMEOUT 60)
add_executable(package_host tests/enginelib/package_host.c)
target_include_directories(package_host PRIVATE src)
target_link_libraries(package_host qhcalc m)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/host_pages)
add_test(NAME enginelib.packages_from_c COMMAND package_host)
add_test(NAME enginelib.packages_from_python
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/package_host.py $<TARGET_FILE:qhcalc>)
set_tests_properties(enginelib.packages_from_c enginelib.packages_from_python PROPERTIES TIMEOUT 60
    ENVIRONMENT "QRCDATA=${DATA_FOLDER}/;QRCROOT=${CMAKE_BINARY_DIR}/host_root;TMPDIR=${CMAKE_BINARY_DIR}/host_pages")

add_executable(batch_host examples/batch/host.c)
target_include_directories(batch_host PRIVATE src)
target_link_libraries(batch_host qhcalc)
add_test(NAME enginelib.batch_hosts
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/batch_hosts.py
                 ${CMAKE_SOURCE_DIR}/examples/batch $<TARGET_FILE:batch_host> $<TARGET_FILE:qhcalc>)
set_tests_properties(enginelib.batch_hosts PROPERTIES ENVIRONMENT "QRCDATA=${DATA_FOLDER}/" TIMEOUT 60)
add_test(NAME enginelib.exports_and_needs
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/enginelib/library_surface.py
                 ${CMAKE_C_COMPILER} ${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.h $<TARGET_FILE:qhcalc>
                 $<TARGET_FILE:qhpoll>)

# The channel model of the plate exchangers, with the three exports of src/hxcore/common/hxcore.h.
add_library(hxcore_library SHARED src/hxcore/runs/entries.cpp)
target_link_libraries(hxcore_library PRIVATE hxcore)
target_link_options(hxcore_library PRIVATE -Wl,-z,defs -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/hxcore/hxcore.map)
set_target_properties(hxcore_library PROPERTIES OUTPUT_NAME hxcore LINK_DEPENDS ${CMAKE_SOURCE_DIR}/src/hxcore/hxcore.map)
add_executable(hxcore_host tests/hosts/hxcore_host.cpp)
target_include_directories(hxcore_host PRIVATE . src)
target_link_libraries(hxcore_host ${CMAKE_DL_LIBS})
add_dependencies(hxcore_host hxcore_library)
add_test(NAME hxcore.loaded_by_a_host COMMAND hxcore_host $<TARGET_FILE:hxcore_library>
         WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/tests/hxcore/cards/flooded-ammonia-evaporator)

# The plate library, with its one export, and the program through which the server runs it.
add_library(hxplate_shared SHARED src/hxplate/entry/hxplate.cpp)
target_link_libraries(hxplate_shared PRIVATE hxplate)
target_link_options(hxplate_shared PRIVATE -Wl,--as-needed -Wl,-z,defs
                    -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/hxplate/entry/hxplate.map)
set_target_properties(hxplate_shared PROPERTIES OUTPUT_NAME hxplate
                      LINK_DEPENDS ${CMAKE_SOURCE_DIR}/src/hxplate/entry/hxplate.map)

# It starts dozens of times for one selection: every library that need not be loaded counts.
add_executable(qh0980 src/programs/qh0980.cpp)
target_link_libraries(qh0980 hxplate)
target_link_options(qh0980 PRIVATE -Wl,--as-needed -static-libstdc++ -static-libgcc)
add_dependencies(qhpoll qh0980)

# The second brand's program lies beside the data folder. A compressor selection starts it for every candidate.
add_executable(QH0065W src/programs/QH0065W.cpp)
target_link_libraries(QH0065W kesto)
target_link_options(QH0065W PRIVATE -Wl,--as-needed -no-pie -static-libstdc++ -static-libgcc)
set_target_properties(QH0065W PROPERTIES SUFFIX .exe RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
add_dependencies(qhpoll QH0065W)

add_executable(hxplate_host tests/hxplate/hxplate_host.c)
target_include_directories(hxplate_host PRIVATE src)
target_link_libraries(hxplate_host hxplate_shared)
set(plate_input ${CMAKE_SOURCE_DIR}/examples/plate_evaporator.inp)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/hxplate_host_folder)
add_test(NAME hxplate.called_from_c COMMAND hxplate_host ${plate_input}
         WORKING_DIRECTORY ${CMAKE_BINARY_DIR}/hxplate_host_folder)
add_test(NAME hxplate.called_from_python
         COMMAND ${Python3_EXECUTABLE} ${CMAKE_SOURCE_DIR}/tests/hxplate/hxplate_host.py $<TARGET_FILE:hxplate_shared> ${plate_input})
set_tests_properties(hxplate.called_from_c hxplate.called_from_python
                     PROPERTIES ENVIRONMENT "QRCDATA=${DATA_FOLDER}/;QRCROOT=${CMAKE_BINARY_DIR}/host_root" TIMEOUT 60)

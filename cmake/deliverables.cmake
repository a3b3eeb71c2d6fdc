# Programs and shared libraries: each is a list of folders and files of its own.

# The polling server. It needs the whole data folder.
add_executable(qhpoll src/poller/main.cpp)
target_link_libraries(qhpoll poller)
add_dependencies(qhpoll product_data project_files)

# The customer's interface program. Its folder has the name of the program.
add_executable(jkbridge_program src/jkbridge/main.cpp)
target_link_libraries(jkbridge_program jkbridge)
set_target_properties(jkbridge_program PROPERTIES OUTPUT_NAME jkbridge)

# The calculation library for other programs. Its exports stand in src/enginelib/qhcalc.h; nothing else is visible.
set(qhcalc_sources src/enginelib/exports_refrigerants.cpp src/enginelib/exports_reference_fluids.cpp
    src/enginelib/provide.cpp)
add_library(qhcalc SHARED ${qhcalc_sources})
target_link_libraries(qhcalc PRIVATE enginelib)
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
set_tests_properties(enginelib.called_from_c enginelib.called_from_python
                     PROPERTIES ENVIRONMENT "QRCDATA=${DATA_FOLDER}/;QRCROOT=${CMAKE_BINARY_DIR}/host_root" TIMEOUT 60)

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

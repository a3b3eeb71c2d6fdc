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
add_library(qhcalc SHARED src/enginelib/exports_refrigerants.cpp src/enginelib/exports_reference_fluids.cpp
            src/enginelib/exports_ruroduru.cpp src/enginelib/exports_packages.cpp src/enginelib/exports_html.cpp
            src/enginelib/exports_batch.cpp src/enginelib/provide.cpp src/enginelib/library_steps.cpp)
# The plate library as a shared one: it loads reference fluids of its own, and those of this library must stay.
# Its caller, library_steps.cpp, is listed above so that it does not find the static one.
target_link_libraries(qhcalc PRIVATE hxplate_shared enginelib)
target_link_options(qhcalc PRIVATE -Wl,--as-needed -Wl,-z,defs
                    -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.map)
set_target_properties(qhcalc PROPERTIES LINK_DEPENDS ${CMAKE_SOURCE_DIR}/src/enginelib/qhcalc.map)

# The channel model of the plate exchangers, with the three exports of src/hxcore/common/hxcore.h.
add_library(hxcore_library SHARED src/hxcore/runs/entries.cpp)
target_link_libraries(hxcore_library PRIVATE hxcore)
target_link_options(hxcore_library PRIVATE -Wl,-z,defs -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/hxcore/hxcore.map)
set_target_properties(hxcore_library PROPERTIES OUTPUT_NAME hxcore LINK_DEPENDS ${CMAKE_SOURCE_DIR}/src/hxcore/hxcore.map)

# The plate library, with its one export, and the program through which the server runs it.
add_library(hxplate_shared SHARED src/hxplate/entry/hxplate.cpp)
target_link_libraries(hxplate_shared PRIVATE hxplate)
target_link_options(hxplate_shared PRIVATE -Wl,--as-needed -Wl,-z,defs
                    -Wl,--version-script=${CMAKE_SOURCE_DIR}/src/hxplate/entry/hxplate.map)
set_target_properties(hxplate_shared PROPERTIES OUTPUT_NAME hxplate
                      LINK_DEPENDS ${CMAKE_SOURCE_DIR}/src/hxplate/entry/hxplate.map)

# Two small programs start dozens of times for one selection. To load shared libraries would take most of their time.
function(link_for_quick_start program)
  if(NOT SANITIZERS)
    target_link_options(${program} PRIVATE -static -no-pie)
  endif()
endfunction()

add_executable(qh0980 src/programs/qh0980.cpp)
target_link_libraries(qh0980 hxplate)
link_for_quick_start(qh0980)
add_dependencies(qhpoll qh0980)

# The second brand's program lies beside the data folder.
add_executable(QH0065W src/programs/QH0065W.cpp)
target_link_libraries(QH0065W kesto)
link_for_quick_start(QH0065W)
set_target_properties(QH0065W PROPERTIES SUFFIX .exe RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
add_dependencies(qhpoll QH0065W)

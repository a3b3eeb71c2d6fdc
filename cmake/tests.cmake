# One test program a folder, one benchmark program a folder, and the order of the folders.
find_package(GTest REQUIRED)
include(GoogleTest)
add_library(test_main OBJECT tests/main.cpp)
target_compile_definitions(test_main PRIVATE DATA_FOLDER="${DATA_FOLDER}")
target_link_libraries(test_main GTest::gtest)
foreach(folder ${FOLDERS})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
  if(sources AND TARGET ${folder})
    add_executable(${folder}_tests ${sources})
    target_include_directories(${folder}_tests PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_definitions(${folder}_tests PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}" DATA_FOLDER="${DATA_FOLDER}"
                               PROGRAM_FOLDER="${CMAKE_BINARY_DIR}/bin" LIBRARY_FOLDER="${CMAKE_BINARY_DIR}/lib")
    target_link_libraries(${folder}_tests test_main ${folder} GTest::gtest)
    # Tests take longer to optimise than to run. What they test is optimised.
    target_compile_options(${folder}_tests PRIVATE -O0)
    read_standard_headers_once(${folder}_tests base_tests <gtest/gtest.h>)
    gtest_discover_tests(${folder}_tests TEST_PREFIX ${folder}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                         PROPERTIES TIMEOUT ${TEST_TIME_LIMIT})
  endif()
endforeach()

# These run the server itself or read its projects.
foreach(folder project poller batch)
  if(TARGET ${folder}_tests)
    add_dependencies(${folder}_tests qhpoll)
  endif()
endforeach()

add_dependencies(order_tests order_files)
add_dependencies(screw_tests QH0065W)
add_dependencies(enginelib_tests QH0065W)
add_dependencies(jkbridge_tests jkbridge_program qhpoll)

# The refrigerant files are compared with what they were fitted to.
target_link_libraries(kestofluids_tests ruroduru_source)

find_package(benchmark QUIET)
if(benchmark_FOUND AND NOT SANITIZERS)
  foreach(folder ${FOLDERS})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS bench/${folder}/*.cpp)
    if(sources AND TARGET ${folder})
      add_executable(${folder}_bench ${sources})
      target_include_directories(${folder}_bench PRIVATE ${CMAKE_SOURCE_DIR})
      target_compile_definitions(${folder}_bench PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}" DATA_FOLDER="${DATA_FOLDER}")
      target_link_libraries(${folder}_bench ${folder} benchmark::benchmark benchmark::benchmark_main)
    endif()
  endforeach()
endif()

# Units are computed from jobs, which folders behind this one read.
foreach(program unit_tests unit_bench olderdata_tests)
  if(TARGET ${program})
    target_link_libraries(${program} xmlio)
    add_dependencies(${program} project_files qh0980 QH0065W)
  endif()
endforeach()

if(TARGET unit_bench)
  add_dependencies(unit_bench order_files)
endif()

add_test(NAME structure.includes COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tests/structure/includes.py)

# Every folder of src/ is a static library. A folder uses the folders in front of it in this list, never one behind it.
set(FOLDERS base platform records elements reffluid lpg refrig auxfluids drives console kestofluids htmlpage kesto models
    exchanger screw piston lines unit project requests order xmlio poller hxcore hxplate olderdata batch enginelib
    jkbridge)
# These are also used without the rest of the system, and stand on the named folders alone.
set(STANDS_ON_reffluid base)
set(STANDS_ON_console base platform)
set(STANDS_ON_htmlpage base platform kestofluids)
set(STANDS_ON_kestofluids base platform records)
set(STANDS_ON_kesto base platform records htmlpage kestofluids)
set(STANDS_ON_hxcore base)
set(STANDS_ON_hxplate base platform records reffluid hxcore)
set(STANDS_ON_jkbridge base platform)

# The rooms of a folder are its sub-folders. A room uses the rooms in front of it, never one behind it.
set(ROOMS_reffluid common equations saturation flash transport setup)
set(ROOMS_refrig common families mixtures properties)
set(ROOMS_exchanger common catalogue convection phase_change checks vessels single_phase two_phase outside selection
    drivers)
set(ROOMS_screw common curves families oil rating limits equipment)
set(ROOMS_piston rating limits equipment)
set(ROOMS_unit compressors cycle setup table equipment)
set(ROOMS_order input items screw piston bill)
set(ROOMS_xmlio job answer export)
set(ROOMS_poller server windows dialogs jobs)
set(ROOMS_hxcore common correlations march runs)
set(ROOMS_hxplate types fluids duty plates zones design entry)

find_package(PkgConfig)
find_program(FLTK_CONFIG fltk-config REQUIRED)
execute_process(COMMAND ${FLTK_CONFIG} --cxxflags OUTPUT_VARIABLE FLTK_FLAGS OUTPUT_STRIP_TRAILING_WHITESPACE)
execute_process(COMMAND ${FLTK_CONFIG} --ldflags OUTPUT_VARIABLE FLTK_LINK OUTPUT_STRIP_TRAILING_WHITESPACE)
separate_arguments(FLTK_LINK)

# Half of the compiler's time would go into the standard library: `first` reads its headers, and each later target takes
# them from there. Not with sanitizers: that build shows whether every file includes what it uses. Nor with a compiler
# cache, which can't keep what was made from precompiled headers.
function(read_standard_headers_once target first)
  if(SANITIZERS OR CMAKE_CXX_COMPILER_LAUNCHER)
  elseif(target STREQUAL first)
    # Just what most files use: to take over a large set costs as much as it saves.
    target_precompile_headers(${target} PRIVATE <algorithm> <array> <cmath> <optional> <span> <string> <string_view>
                              <vector> ${ARGN})
  else()
    target_precompile_headers(${target} REUSE_FROM ${first})
  endif()
endfunction()

# From precompiled headers gcc 12 takes two headings of this file for writes out of bounds.
set_source_files_properties(src/hxplate/design/card_files.cpp PROPERTIES SKIP_PRECOMPILE_HEADERS ON)

set(earlier "")
foreach(folder ${FOLDERS})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  if(sources)
    add_library(${folder} STATIC ${sources})
    target_include_directories(${folder} PUBLIC src ${CMAKE_BINARY_DIR}/generated)
    read_standard_headers_once(${folder} base)
    foreach(used ${earlier})
      if(NOT DEFINED STANDS_ON_${folder} OR used IN_LIST STANDS_ON_${folder})
        target_link_libraries(${folder} PUBLIC ${used})
      endif()
    endforeach()
    list(PREPEND earlier ${folder})
  endif()
endforeach()
if(TARGET platform)
  target_link_libraries(platform PUBLIC ${FLTK_LINK})
endif()

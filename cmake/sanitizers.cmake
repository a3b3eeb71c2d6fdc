# The build of `./check --sanitizers`.
set(CMAKE_CXX_FLAGS_RELEASE "-O1 -g1")
set(CMAKE_C_FLAGS_RELEASE "-O1 -g1")
set(sanitizers -fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all)
add_compile_options(${sanitizers} -fno-omit-frame-pointer)
add_link_options(${sanitizers})
# An index past an array that lies inside a record stays within the record's memory: only the library's own check sees it.
add_compile_definitions(_GLIBCXX_ASSERTIONS)
# Every program takes some twenty times as long to start.
set(TEST_TIME_LIMIT 1500)

set(host_tools ${CMAKE_BINARY_DIR}/host_tools)
function(write_host_tool name command)
  file(WRITE ${host_tools}/${name} "#!/bin/sh\n${command} \"$@\"\n")
  file(CHMOD ${host_tools}/${name} PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE)
endfunction()

# A program that loads our libraries must have the sanitizer's run-time from its start. From here on Python is a script
# that sees to that, for itself and for the hosts that it compiles or starts.
function(prepare_hosts_for_sanitizers)
  list(JOIN sanitizers " " options)
  write_host_tool(cc "exec '${CMAKE_C_COMPILER}' ${options}")
  write_host_tool(c++ "exec '${CMAKE_CXX_COMPILER}' ${options}")

  # LD_PRELOAD would reach every tool that a test starts. The run-time needs the C++ library to follow exceptions, and
  # with Python's own allocator the buffers that a host hands in would have no borders.
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libasan.so OUTPUT_VARIABLE run_time
                  OUTPUT_STRIP_TRAILING_WHITESPACE)
  # By the name under which our libraries ask for it: the loader's note of a second name would count as a leak.
  file(REAL_PATH ${run_time} run_time)
  string(REGEX MATCH "libasan\\.so\\.[0-9]+" run_time ${run_time})
  execute_process(COMMAND ${Python3_EXECUTABLE} -c "import sys; print(sys.executable, end='')" OUTPUT_VARIABLE python)
  set(loader "ld.so --preload '${run_time} libstdc++.so.6' --argv0 \"$0\"")
  write_host_tool(python3 "PATH='${host_tools}':$PATH PYTHONMALLOC=malloc exec ${loader} '${python}'")
  set(Python3_EXECUTABLE ${host_tools}/python3 PARENT_SCOPE)
  set_target_properties(Python3::Interpreter PROPERTIES IMPORTED_LOCATION ${host_tools}/python3)
endfunction()

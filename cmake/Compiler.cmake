# How everything here is compiled, whatever the layer.

set(CMAKE_CXX_STANDARD 17)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})

option(TOLVARNE_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(TOLVARNE_PHONE "Build only the phone's library" OFF)
option(TOLVARNE_WERROR "Treat warnings as errors" ON)

find_program(CCACHE ccache)
if(CCACHE)
  # So set, it keeps what uses a precompiled header without reading that each time,
  # and a miss costs no extra run of the preprocessor.
  set(CMAKE_CXX_COMPILER_LAUNCHER
    env CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_INODECACHE=1 CCACHE_DEPEND=1 ${CCACHE})
  add_compile_options("$<$<CXX_COMPILER_ID:Clang>:SHELL:-Xclang -fno-pch-timestamp>")
endif()

find_program(MOLD mold)
if(MOLD AND NOT CMAKE_CROSSCOMPILING)
  add_link_options(-fuse-ld=mold)
endif()

add_compile_options(-Wall -Wextra -Wnon-virtual-dtor
  $<IF:$<CXX_COMPILER_ID:GNU>,-Wshadow=local,-Wshadow>)
if(TOLVARNE_WERROR)
  add_compile_options(-Werror)
endif()

# A formula gives the same number on every processor: no fused multiply-add, no reordering.
add_compile_options(-ffp-contract=off -fno-fast-math)

# A char on the wire is signed, also on the phone's processors, where it would not be by default.
add_compile_options(-fsigned-char)

if(TOLVARNE_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(TOLVARNE_SANITIZE)

  # The sanitizers' runtime is a shared library, so that the servers' library and a Java VM can load it too.
  if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
    set(runtime libclang_rt.asan-${CMAKE_SYSTEM_PROCESSOR}.so)
    add_link_options(-shared-libsan)
    add_compile_options(-fsanitize-ignorelist=${CMAKE_CURRENT_LIST_DIR}/sanitizer_ignorelist.txt)
  else()
    set(runtime libasan.so)
  endif()
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=${runtime}
    OUTPUT_VARIABLE SANITIZER_RUNTIME OUTPUT_STRIP_TRAILING_WHITESPACE)
  cmake_path(GET SANITIZER_RUNTIME PARENT_PATH CMAKE_BUILD_RPATH)
endif()

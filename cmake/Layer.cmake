# A layer is one folder of sources, one static library of the same name, one test program in
# tests/NAME and one benchmark program in bench/NAME.
#
# Layers are linked whole into programs and the phone's library: their classes, functions and
# events register themselves at load time, and a linker would drop objects that nobody names.

# Reading the standard headers is half of the work for most files. The arguments name further headers.
# A source file still includes what it uses.
function(precompile_headers target)
  target_precompile_headers(${target} PRIVATE <algorithm> <array> <cmath> <cstdint> <deque> <functional> <map>
    <memory> <optional> <set> <string> <string_view> <unordered_map> <vector> ${ARGN})
endfunction()

# FOLDERS names the layer's sources where they are not simply the folder NAME.
function(add_layer name)
  cmake_parse_arguments(LAYER "" "" "FOLDERS;LINKS" ${ARGN})
  if(NOT LAYER_FOLDERS)
    set(LAYER_FOLDERS ${name})
  endif()
  list(TRANSFORM LAYER_FOLDERS REPLACE ".+" "${PROJECT_SOURCE_DIR}/\\0/*.cpp" OUTPUT_VARIABLE patterns)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${LAYER_LINKS})
  precompile_headers(${name})
  set_property(GLOBAL APPEND PROPERTY LAYERS ${name})
endfunction()

# Links a program or shared library with the named layer and all layers below it, each of them whole.
function(link_layers target top)
  get_property(layers GLOBAL PROPERTY LAYERS)
  list(JOIN layers "," layers)
  target_link_libraries(${target} PRIVATE ${top})
  set_property(TARGET ${target} PROPERTY LINK_LIBRARY_OVERRIDE "WHOLE_ARCHIVE,${layers}")
  if(TOLVARNE_SANITIZE)
    target_sources(${target} PRIVATE ${PROJECT_SOURCE_DIR}/cmake/sanitizer_options.cpp)
  endif()
endfunction()

# The phone loads the game as one shared library that contains every object of every layer. It only exports the symbols
# that the app needs.
function(add_game_library name)
  get_property(layers GLOBAL PROPERTY LAYERS)
  add_library(${name} SHARED ${PROJECT_SOURCE_DIR}/cmake/no_exit_handlers.cpp)
  foreach(layer ${layers})
    target_sources(${name} PRIVATE $<TARGET_OBJECTS:${layer}>)
    get_target_property(links ${layer} LINK_LIBRARIES)
    list(REMOVE_ITEM links ${layers})
    target_link_libraries(${name} PRIVATE ${links})
  endforeach()
  set(exports ${PROJECT_SOURCE_DIR}/platform/android/exports.map)
  target_link_options(${name} PRIVATE LINKER:--version-script=${exports} LINKER:--no-undefined)
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX LINK_DEPENDS ${exports})
endfunction()

# In seconds. It ends a test that hangs: the longest takes little more than a minute, but a busy machine may grant it a
# twentieth of a core.
set(LONGEST_TEST 3600)

function(add_layer_tests name)
  find_package(GTest REQUIRED)
  include(GoogleTest)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${name}/*.cpp)
  add_executable(${name}_tests ${sources})
  link_layers(${name}_tests ${name})
  target_link_libraries(${name}_tests PRIVATE GTest::gtest_main)
  precompile_headers(${name}_tests <gtest/gtest.h> <filesystem> <fstream> <random> <thread>)
  target_compile_options(${name}_tests PRIVATE -O0)  # a test's own lines run once: optimising them is time lost
  gtest_discover_tests(${name}_tests WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} DISCOVERY_TIMEOUT 600 NO_PRETTY_VALUES
    PROPERTIES TIMEOUT ${LONGEST_TEST})
endfunction()

function(add_layer_bench name)
  find_package(benchmark REQUIRED)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/bench/${name}/*.cpp)
  add_executable(${name}_bench ${sources} ${PROJECT_SOURCE_DIR}/bench/allocations.cpp)
  link_layers(${name}_bench ${name})
  target_link_libraries(${name}_bench PRIVATE benchmark::benchmark_main)
  precompile_headers(${name}_bench <benchmark/benchmark.h>)
endfunction()

# For a program that reads the game's assets: they are built before it, and TOLVARNE_ASSETS names their folder.
function(use_assets target)
  add_dependencies(${target} assets)
  target_compile_definitions(${target} PRIVATE TOLVARNE_ASSETS="${PROJECT_BINARY_DIR}/game")
endfunction()

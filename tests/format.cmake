# Fails when clang-format would change a source. Another version than 14 formats differently, so without that one the
# test is skipped.
#     cmake -P tests/format.cmake

get_filename_component(root ${CMAKE_CURRENT_LIST_DIR} DIRECTORY)
set(folders bench client cmake common desktop engine gallery localserver platform qo_lib tests tools)

find_program(CLANG_FORMAT NAMES clang-format-14 clang-format)
if(CLANG_FORMAT)
  execute_process(COMMAND ${CLANG_FORMAT} --version OUTPUT_VARIABLE version)
endif()
if(NOT version MATCHES "version 14\\.")
  message("skipped: there is no clang-format 14")
  return()
endif()

list(TRANSFORM folders REPLACE ".+" "\\0/*.h;\\0/*.cpp" OUTPUT_VARIABLE patterns)
list(TRANSFORM patterns PREPEND "${root}/")
file(GLOB_RECURSE files RELATIVE ${root} ${patterns})
execute_process(COMMAND ${CLANG_FORMAT} --dry-run -Werror ${files} WORKING_DIRECTORY ${root}
                ERROR_VARIABLE faults RESULT_VARIABLE result)
if(NOT result EQUAL 0)
  string(REGEX MATCHALL "[^\n]+:[0-9]+:[0-9]+: error" places "${faults}")
  list(TRANSFORM places REPLACE ":.*" "")
  list(REMOVE_DUPLICATES places)
  string(REPLACE ";" " " places "${places}")
  message(SEND_ERROR "These files aren't formatted. Mend them with\n  clang-format -i ${places}\n${faults}")
endif()

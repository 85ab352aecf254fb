# Fails when a folder of the client includes something that it must not use. The linker can't check this, because they are
# one library.
#     cmake -P tests/client/includes.cmake

set(root ${CMAKE_CURRENT_LIST_DIR}/../..)

# Of client/, the folder may include only what the pattern matches.
function(allow folder pattern)
  file(GLOB_RECURSE files RELATIVE ${root} ${root}/client/${folder}/*.h ${root}/client/${folder}/*.cpp)
  if(NOT files)
    message(SEND_ERROR "client/${folder} has no sources")
  endif()
  foreach(file ${files})
    file(STRINGS ${root}/${file} lines REGEX "^#include \"client/")
    foreach(line ${lines})
      if(NOT line MATCHES "\"client/(${folder}/|${pattern})")
        message(SEND_ERROR "${file} must not ${line}")
      endif()
    endforeach()
  endforeach()
endfunction()

allow(core "boot/|data/|ui/framework/|scene/hub/play_scene.h")
allow(ui/framework "core/|data/")
allow(ui/kit "core/|data/|ui/framework/")

# Fails when a file of the client includes one from a higher floor. The linker can't check this, because the client is
# one library.
#     cmake -P tests/client/includes.cmake

# From top to bottom. A folder may include itself and those of the lines below it, so folders of one line don't know each
# other. "ui" is every folder of ui/ that isn't named: a new feature needs no line of its own until others build on it.
set(floors
  "boot"
  "stages"
  "update"
  "ui"
  "ui/hero"
  "ui/item"
  "ui/campaign ui/shop"
  "ui/line_up"
  "scene/hub"
  "ui/hud"
  "systems"
  "scene/battle"
  "ui/guide ui/story"
  "ui/kit"
  "ui/framework"
  "core"
  "data")

set(root ${CMAKE_CURRENT_LIST_DIR}/../../client)

set(floor 0)
foreach(line ${floors})
  math(EXPR floor "${floor} + 1")
  string(REPLACE " " ";" folders ${line})
  foreach(folder ${folders})
    set(floor_${folder} ${floor})
    file(GLOB_RECURSE sources ${root}/${folder}/*.h)
    if(NOT sources)
      message(SEND_ERROR "client/${folder} has a floor but no sources")
    endif()
  endforeach()
endforeach()

# Sets "folder" and "floor" for a file of client/.
macro(locate file)
  string(REGEX MATCH "^((ui|scene)/)?[^/]+/" folder ${file})
  string(REGEX REPLACE "/$" "" folder "${folder}")
  set(floor "${floor_${folder}}")
  if(NOT floor AND folder MATCHES "^ui/")
    set(floor "${floor_ui}")
  endif()
endmacro()

file(GLOB_RECURSE files RELATIVE ${root} ${root}/*.h ${root}/*.cpp)
foreach(file ${files})
  locate(${file})
  if(NOT floor)
    message(SEND_ERROR "client/${file} stands on no floor")
    continue()
  endif()
  set(own_folder ${folder})
  set(own_floor ${floor})
  file(STRINGS ${root}/${file} lines REGEX "^#include \"client/")
  foreach(line ${lines})
    string(REGEX REPLACE "^#include \"client/(.*)\".*" "\\1" included ${line})
    locate(${included})
    if(NOT folder STREQUAL own_folder AND NOT floor GREATER own_floor)
      message(SEND_ERROR "client/${file} must not include client/${included}, which isn't below it")
    endif()
  endforeach()
endforeach()

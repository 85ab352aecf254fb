# Fails when the code names a language key that has no text. Each text stands in both languages, or the build fails.
#     cmake -P tests/client/texts.cmake

set(root ${CMAKE_CURRENT_LIST_DIR}/../..)

set(texts "\n")
file(GLOB files ${root}/assets/texts/*.txt)
foreach(file ${files})
  file(READ ${file} content)
  string(APPEND texts "${content}\n")
endforeach()

# A key is a word of capitals and underscores, or any word whose text is requested. Only events have similar names.
set(words "\"[A-Z][A-Z0-9]*(_[A-Z0-9]+)+(_%d)?\"|LanStringFind\\((FormatText\\()?\"[^\"]+\"")
set(found 0)
file(GLOB_RECURSE files RELATIVE ${root} ${root}/client/*.cpp ${root}/client/*.h ${root}/common/*.cpp
     ${root}/common/*.h ${root}/localserver/*.cpp ${root}/localserver/*.h)
foreach(file ${files})
  file(READ ${root}/${file} code)
  string(REGEX REPLACE "//[^\n]*" "" code "${code}")
  string(REGEX MATCHALL "${words}" keys "${code}")
  foreach(key ${keys})
    string(REGEX MATCH "\"(.+)\"" key "${key}")
    set(key "${CMAKE_MATCH_1}")
    if(key MATCHES "^(EVENT|EV|CEV)_")
      continue()
    endif()
    math(EXPR found "${found} + 1")
    string(REPLACE "%d" "[0-9]+" pattern "${key}")
    if(NOT texts MATCHES "\n${pattern} ")
      message(SEND_ERROR "${file} names ${key}, which has no text in assets/texts/")
    endif()
  endforeach()
endforeach()
if(found EQUAL 0)
  message(SEND_ERROR "No key was found")
endif()

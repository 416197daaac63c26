# Reads Floors.cmake into variables:
#   FLOORS, PROGRAMS        their names, from the ground up
#   <name>_ON, <name>_USES  as listed; of a program also <name>_MAIN and <name>_IN
#   <name>_REACH            the floors that it may include

macro(read_entry name)
  cmake_parse_arguments(${name} "" "IN" "ON;USES" ${ARGN})
  set(${name}_REACH ${name})
  foreach(lower ${${name}_ON})
    if(NOT lower IN_LIST FLOORS)
      message(FATAL_ERROR "${name} stands on ${lower}, which is not listed before it")
    endif()
    list(APPEND ${name}_REACH ${${lower}_REACH})
  endforeach()
  list(REMOVE_DUPLICATES ${name}_REACH)
endmacro()

macro(floor folder)
  read_entry(${folder} ${ARGN})
  list(APPEND FLOORS ${folder})
endmacro()

macro(program name main)
  read_entry(${name} ${ARGN})
  set(${name}_MAIN ${main})
  list(APPEND PROGRAMS ${name})
endmacro()

include(${CMAKE_CURRENT_LIST_DIR}/Floors.cmake)

# The innermost floor that holds a path from the root; empty when there is none.
function(floor_of path result)
  while(NOT path STREQUAL "" AND NOT path IN_LIST FLOORS)
    cmake_path(GET path PARENT_PATH path)
  endwhile()
  set(${result} "${path}" PARENT_SCOPE)
endfunction()

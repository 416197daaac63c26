# A library for each floor, named after its folder (viewer/map2d is viewer_map2d), and the programs. Without Qt, what
# stands on windows/ is left out.
include(${CMAKE_CURRENT_LIST_DIR}/FloorList.cmake)

function(target_of floor result)
  string(REPLACE "/" "_" name ${floor})
  set(${result} ${name} PARENT_SCOPE)
endfunction()

# The .cpp files of a floor below a folder: "" for its own, "tests/" for its tests.
function(sources_of floor below result)
  set(folder ${PROJECT_SOURCE_DIR}/${below})
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${folder} ${folder}${floor}/*.cpp)
  foreach(program ${PROGRAMS})
    list(REMOVE_ITEM files ${${program}_MAIN})
  endforeach()
  set(sources)
  foreach(file ${files})
    floor_of(${file} owner)
    if(owner STREQUAL floor)
      list(APPEND sources ${folder}${file})
    endif()
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# With the one precompiled <QtWidgets> a form compiles in a third of the time. All its users need the same options.
function(use_qt_header target)
  target_compile_options(${target} PRIVATE $<$<CONFIG:Release>:-O2>)
  if(target STREQUAL windows)
    target_precompile_headers(windows PRIVATE <QtWidgets>)
  elseif(NOT target MATCHES "^(kernel_|Quorvel4)")  # these have OpenMP among their options
    target_precompile_headers(${target} REUSE_FROM windows)
  endif()
endfunction()

function(link_entry name target scope)
  foreach(lower ${${name}_ON})
    target_of(${lower} library)
    target_link_libraries(${target} ${scope} ${library})
  endforeach()
  target_link_libraries(${target} ${scope} ${${name}_USES})
  if(windows IN_LIST ${name}_REACH AND NOT scope STREQUAL INTERFACE)
    use_qt_header(${target})
  endif()
endfunction()

foreach(kind FLOORS PROGRAMS)
  foreach(name ${${kind}})
    if(windows IN_LIST ${name}_REACH AND NOT Qt6_FOUND)
      list(REMOVE_ITEM ${kind} ${name})
    endif()
  endforeach()
endforeach()

foreach(floor ${FLOORS})
  target_of(${floor} target)
  sources_of(${floor} "" sources)
  if(sources)
    add_library(${target} STATIC ${sources})
    link_entry(${floor} ${target} PUBLIC)
  else()
    add_library(${target} INTERFACE)
    link_entry(${floor} ${target} INTERFACE)
  endif()
endforeach()

# These pass over millions of cells, and -O2 alone makes no vector loops of them.
set_source_files_properties(viewer/results/files/QuorvelDatafile.cpp viewer/scene3d/layers/DataLayer3D.cpp
                            PROPERTIES COMPILE_OPTIONS $<$<CONFIG:Release>:-O3>)

foreach(program ${PROGRAMS})
  add_executable(${program} ${${program}_MAIN})
  set_target_properties(${program} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/programs)
  link_entry(${program} ${program} PRIVATE)
endforeach()

if(Qt6_FOUND)
  # Built in, so that a copied installation has them.
  find_path(ICONS bootstrap.svg PATHS /usr/share/bootstrap-icons/svg REQUIRED)
  file(GLOB icons ${ICONS}/*.svg)
  qt_add_resources(windows icons PREFIX /icons BASE ${ICONS} FILES ${icons})
  qt_add_resources(windows theme PREFIX / BASE windows FILES windows/Theme.qss)
endif()

# The target "suite" lays out a ready installation in build/suite; "suite_Vistrel4" and its like do so with one program.
# That replaces programs, system data and the example project. Whatever else lies there, such as the user's databases,
# projects and results, stays.
set(SUITE ${PROJECT_SOURCE_DIR}/build/suite)

file(GLOB folders CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR}/data data/sys.* data/win64 data/Workspace)
list(TRANSFORM folders REPLACE ".+" "COMMAND;${CMAKE_COMMAND};-E;copy_directory;data/\\0;${SUITE}/\\0"
     OUTPUT_VARIABLE copies)
foreach(settings workspace.infox online.infox)  # the user's own, once they lie there
  list(APPEND first_copies COMMAND test -e ${SUITE}/sys.basedata/${settings} ||
                                   ${CMAKE_COMMAND} -E copy data/${settings} ${SUITE}/sys.basedata)
endforeach()
add_custom_target(suite_data
  COMMAND ${CMAKE_COMMAND} -E make_directory ${SUITE}/win64 ${SUITE}/win32 ${SUITE}/sys.userdata ${SUITE}/sys.workbench
  ${copies}
  ${first_copies}
  WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}
  VERBATIM)

add_custom_target(suite)
foreach(program ${PROGRAMS})
  add_custom_target(suite_${program}
    COMMAND ${CMAKE_COMMAND} -E copy_if_different $<TARGET_FILE:${program}> ${SUITE}/${${program}_IN}
    VERBATIM)
  add_dependencies(suite_${program} suite_data ${program})
  add_dependencies(suite suite_${program})
endforeach()

# One test program for each floor that stands on windows/, run on a virtual screen. They all get their main() and what
# else they share from tests/windows/support.
file(GLOB support CONFIGURE_DEPENDS windows/support/*.cpp)
add_library(windowtesting STATIC ${support})
target_link_libraries(windowtesting PUBLIC windows Qt6::Test GTest::gtest GTest::gmock)
use_qt_header(windowtesting)
set_source_files_properties(windows/support/ProjectFolders.cpp PROPERTIES
  SKIP_PRECOMPILE_HEADERS ON
  COMPILE_DEFINITIONS "SOURCE_FOLDER=\"${PROJECT_SOURCE_DIR}\";BUILD_FOLDER=\"${PROJECT_BINARY_DIR}\"")

# The real programs that the tests of a floor start.
set(kernel/window_RUNS Quorvel4Window)
set(viewer/results_RUNS Quorvel4)

foreach(floor ${FLOORS})
  sources_of(${floor} tests/ sources)
  list(FILTER sources EXCLUDE REGEX "/support/")
  if(windows IN_LIST ${floor}_REACH AND sources)
    target_of(${floor} library)
    add_executable(${library}_tests ${sources})
    target_link_libraries(${library}_tests PRIVATE ${library} windowtesting)
    use_qt_header(${library}_tests)
    if(${floor}_RUNS)
      add_dependencies(${library}_tests ${${floor}_RUNS})
    endif()
    add_test(NAME ${library}_tests COMMAND xvfb-run -a -s "-screen 0 1600x900x24" $<TARGET_FILE:${library}_tests>)
    set_tests_properties(${library}_tests PROPERTIES ENVIRONMENT "OMP_WAIT_POLICY=passive" TIMEOUT 600)
  endif()
endforeach()

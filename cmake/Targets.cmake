# viewer_room(NAME): a static library of everything under src/NAME, which sees the rooms below it only.
function(viewer_room name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  if(NOT sources)
    add_library(viewer_${name} INTERFACE)
    set(kind INTERFACE)
  else()
    add_library(viewer_${name} STATIC ${sources})
    set(kind PUBLIC)
    if(VIEWER_PCH)
      target_precompile_headers(viewer_${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
    endif()
  endif()
  target_include_directories(viewer_${name} ${kind} ${CMAKE_SOURCE_DIR}/src ${CMAKE_BINARY_DIR}/generated)
  target_link_libraries(viewer_${name} ${kind} platform ${needs_${name}})
  foreach(below IN LISTS VIEWER_ROOMS)
    if(below STREQUAL name)
      break()
    endif()
    target_link_libraries(viewer_${name} ${kind} viewer_${below})
  endforeach()
endfunction()

# viewer_test(NAME ROOM): one test program of everything in the calling folder, linked with the room it tests.
function(viewer_test name room)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/Fuzz[^/]*$")
  if(NOT sources)
    return()
  endif()
  add_executable(test_${name} ${sources})
  target_include_directories(test_${name} PRIVATE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/tests)
  target_compile_definitions(test_${name} PRIVATE VIEWER_SOURCE_DIR="${CMAKE_SOURCE_DIR}"
                             VIEWER_BINARY_DIR="${CMAKE_BINARY_DIR}")
  target_link_libraries(test_${name} PRIVATE ${room} GTest::gmock GTest::gtest_main)
  gtest_discover_tests(test_${name} TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                       PROPERTIES TIMEOUT 120 ENVIRONMENT "VIEWER_DISPLAY=memory")
endfunction()

# viewer_fuzz(NAME ROOM FILE [RUNS]): a fuzzing target that CTest runs for a short while from its stored corpus; 0 runs: only
# what is stored. A change is judged by itself, so the seed is the same each time; without it the program searches on.
function(viewer_fuzz name room file)
  if(NOT VIEWER_FUZZ)
    return()
  endif()
  set(runs 3000)
  if(ARGC GREATER 3)
    set(runs ${ARGV3})
  endif()
  add_executable(fuzz_${name} ${file})
  target_include_directories(fuzz_${name} PRIVATE ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(fuzz_${name} PRIVATE ${room})
  target_link_options(fuzz_${name} PRIVATE -fsanitize=fuzzer)
  set(found ${CMAKE_BINARY_DIR}/corpus/${name})
  file(MAKE_DIRECTORY ${found})
  add_test(NAME fuzz.${name} COMMAND fuzz_${name} -seed=1 -runs=${runs} -max_total_time=8 -timeout=10 -rss_limit_mb=3000
           -print_final_stats=0 -verbosity=0 ${found} ${CMAKE_CURRENT_SOURCE_DIR}/corpus/${name})
  file(MAKE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}/corpus/${name})
endfunction()

# viewer_resources(NAME SCRIPT...): bin/NAME.res of resource scripts. Scripts find headers in src/, and pictures beside
# themselves or among the generated ones.
function(viewer_resources name)
  set(out ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${name}.res)
  set(scripts "")
  foreach(script IN LISTS ARGN)
    cmake_path(ABSOLUTE_PATH script BASE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR})
    list(APPEND scripts ${script})
  endforeach()
  add_custom_command(
    OUTPUT ${out}
    COMMAND rescomp ${out} ${CMAKE_CURRENT_BINARY_DIR}/${name}.d -I ${CMAKE_SOURCE_DIR}/src
            -I ${CMAKE_BINARY_DIR}/generated/pictures ${scripts}
    DEPENDS rescomp ${scripts}
    DEPFILE ${CMAKE_CURRENT_BINARY_DIR}/${name}.d
    VERBATIM)
  add_custom_target(resources_${name} ALL DEPENDS ${out})
endfunction()

# How everything is compiled: warnings, linker, sanitizers, and what keeps builds short.

add_compile_options(-Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# A compiler cache serves several checkouts at once, which precompiled headers would defeat; so it is
# one or the other.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
  set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})
  set(VIEWER_PCH OFF)
else()
  set(VIEWER_PCH ON)
endif()

if(VIEWER_SANITIZE)
  add_compile_options(-fsanitize=${VIEWER_SANITIZE} -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${VIEWER_SANITIZE})
  if(VIEWER_SANITIZE MATCHES "undefined")
    # Function pointers of one shape serve as callbacks of another nowhere; a wrong cast should stop the test.
    add_compile_options(-fno-sanitize-recover=undefined)
  endif()
endif()
if(VIEWER_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link)
endif()

# Replays must give the same result in every build, so floating-point operations aren't fused (-ffp-contract=off) and
# fast-math is off.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
  message(FATAL_ERROR "g++ below 13 miscompiles common coroutine code; use clang 19 (see ./setup).")
endif()

if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release)
endif()

set(WARREN_SANITIZE "" CACHE STRING "The sanitisers to build with: \"address,undefined\" or \"thread\"")

# Paths in assertions and debug information are relative to the project, so that ccache can share objects between
# copies.
add_compile_options(-ffile-prefix-map=${PROJECT_SOURCE_DIR}/=)

# libstdc++ 12 uses one of its own deprecated functions in std::stable_sort.
add_compile_options(-Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wno-deprecated-declarations -ffp-contract=off)

if(WARREN_SANITIZE)
  add_compile_options(-fsanitize=${WARREN_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer -O1)
  add_compile_options(-gline-tables-only) # line numbers are enough for the sanitisers' reports, and take half the space
  # Fills uninitialised variables with a pattern, so that tests that depend on them fail.
  add_compile_options(-ftrivial-auto-var-init=pattern)
  add_link_options(-fsanitize=${WARREN_SANITIZE})
endif()

# Large memory pages make the compiler a fifth faster.
set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env GLIBC_TUNABLES=glibc.malloc.hugetlb=1)

# Copies of the project in different folders share one compiler cache, since absolute paths are ignored. Files are
# compared by the text of their sources and headers: preprocessing them first would take a sixth of the compile time.
find_program(CCACHE ccache)
if(CCACHE)
  list(APPEND CMAKE_CXX_COMPILER_LAUNCHER
    CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=true CCACHE_DEPEND=true ${CCACHE})
endif()

# Warnings are errors in this build only, so that a newer compiler's warnings don't break a first build.
#
# Lint runs together with the compiler, and ccache stores both results. A file is linted again when it, one of its
# headers or the lint configuration has changed.
option(WARREN_LINT "Compile only files in which clang-tidy finds nothing" OFF)
if(WARREN_LINT)
  add_compile_options(-Werror)
  set(lint ${PROJECT_SOURCE_DIR}/cmake/lint)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS .clang-tidy ${lint})
  file(MD5 ${PROJECT_SOURCE_DIR}/.clang-tidy checks)
  file(MD5 ${lint} way)
  add_compile_definitions(LINTED=${checks}${way})
  if(CCACHE)
    # CCACHE_PREFIX can't contain a path with spaces, so the folder is added to PATH.
    cmake_path(GET lint PARENT_PATH folder)
    list(INSERT CMAKE_CXX_COMPILER_LAUNCHER 3 PATH=${folder}:$ENV{PATH} CCACHE_PREFIX=lint)
  else()
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER ${lint})
  endif()
endif()

# Programs without a window don't depend on graphics libraries.
add_link_options(-Wl,--as-needed)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

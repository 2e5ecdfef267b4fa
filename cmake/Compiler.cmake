# A replay must give the same result in every build, so floating point is kept literal: no contraction into
# fused operations, no fast-math.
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

# libstdc++ 12 uses one of its own deprecated functions in std::stable_sort.
add_compile_options(-Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wno-deprecated-declarations -ffp-contract=off)

if(WARREN_SANITIZE)
  add_compile_options(-fsanitize=${WARREN_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer -O1)
  add_compile_options(-gline-tables-only) # enough for what they report, in half the size
  add_compile_options(-ffile-prefix-map=${PROJECT_SOURCE_DIR}/=) # what is shared names no folder of the machine
  # What depends on a value that nobody set gives another result here than in a release.
  add_compile_options(-ftrivial-auto-var-init=pattern)
  add_link_options(-fsanitize=${WARREN_SANITIZE})
endif()

# The compiler spends a fifth of its time on getting memory in small pages.
set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env GLIBC_TUNABLES=glibc.malloc.hugetlb=1)

# What one folder has compiled, a copy of the project in another one takes over: no path of the machine counts. A file
# is known by its text and that of its headers; to look at them preprocessed would cost a sixth of compiling them.
find_program(CCACHE ccache)
if(CCACHE)
  list(APPEND CMAKE_CXX_COMPILER_LAUNCHER
    CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=true CCACHE_DEPEND=true ${CCACHE})
endif()

# A warning is an error only here, where the project is checked: nobody's first build may depend on what his compiler
# has to say.
#
# Each file is linted when it is compiled, and both are looked up together: so it is looked at again exactly when it, a
# header of it or the configuration has changed, be it in a comment.
option(WARREN_LINT "Compile only files in which clang-tidy finds nothing" OFF)
if(WARREN_LINT)
  add_compile_options(-Werror)
  set(lint ${PROJECT_SOURCE_DIR}/cmake/lint)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS .clang-tidy ${lint})
  file(MD5 ${PROJECT_SOURCE_DIR}/.clang-tidy checks)
  file(MD5 ${lint} way)
  add_compile_definitions(LINTED=${checks}${way})
  if(CCACHE)
    # It takes a space in a path for the end of a word.
    cmake_path(GET lint PARENT_PATH folder)
    list(INSERT CMAKE_CXX_COMPILER_LAUNCHER 3 PATH=${folder}:$ENV{PATH} CCACHE_PREFIX=lint)
  else()
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER ${lint})
  endif()
endif()

# A program that draws nothing needs no graphics library to be there.
add_link_options(-Wl,--as-needed)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

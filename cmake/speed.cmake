# Fast rebuilds: a compiler cache and a fast linker, where the machine has them.

find_program(CCACHE ccache)
if(CCACHE)
    # Build folders share what they compile: paths count from the source tree, and neither the
    # build folder nor the age of a header is part of the key. The rest of the sloppiness lets
    # files that use a precompiled header be cached.
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR}
        CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        ${CCACHE})
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        add_compile_options(-fpch-preprocess)
    endif()
endif()

find_program(MOLD mold)
find_program(LLD ld.lld)
if(MOLD)
    add_link_options(-fuse-ld=mold)
elseif(LLD)
    add_link_options(-fuse-ld=lld)
endif()

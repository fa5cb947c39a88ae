# Fast rebuilds: a compiler cache and a fast linker, where the machine has them.

find_program(CCACHE ccache)
if(CCACHE)
    # Build folders share what they compile: paths count from the source tree, and the build folder
    # isn't part of the key. The sloppiness lets files that use a precompiled header be cached; it
    # mustn't go further, or a header that is saved while it is compiled gets a wrong entry. Comments
    # count, too: a precompiled header recognises its files by their whole content.
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR}
        CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros
        CCACHE_COMMENTS=1
        CCACHE_INODECACHE=1  # else each file that comes from the cache costs a second of hashing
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

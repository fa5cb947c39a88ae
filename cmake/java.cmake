# Java libraries, such as that of the player's service, can be used where there is a Java development
# kit. tools/setup.sh installs one for the tests.

# A kit that has gone since this folder was configured is looked for anew.
foreach(found JAVA_INCLUDE_PATH JAVA_INCLUDE_PATH2 JAVA_JVM_LIBRARY)
    if(NOT EXISTS "${${found}}")
        unset(${found} CACHE)
    endif()
endforeach()
find_package(JNI COMPONENTS JVM QUIET)

if(JNI_FOUND)
    get_filename_component(JAVA_HOME ${JAVA_INCLUDE_PATH} DIRECTORY)  # with its own compiler
    find_package(Java COMPONENTS Development REQUIRED QUIET)
    include(UseJava)
    set(CMAKE_JAVA_COMPILE_FLAGS -encoding UTF-8)  # javac would take the locale's
    set(libraries_java JNI::JVM)
    set(left_out ${CMAKE_SOURCE_DIR}/engine/java/without_java.cpp)
else()
    set(left_out ${CMAKE_SOURCE_DIR}/engine/java/java.cpp)
endif()

# All classes below a folder, as java/NAME.jar beside the program.
function(add_java_library name folder)
    if(JNI_FOUND)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.java)
        add_jar(java_${name} SOURCES ${sources}
            OUTPUT_NAME ${name} OUTPUT_DIR ${CMAKE_BINARY_DIR}/java)
    endif()
endfunction()

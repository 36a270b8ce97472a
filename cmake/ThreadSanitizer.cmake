# What the "threads" build needs beyond the compiler's flag.

# Every program that links Qt, the tools of the build included, tells the sanitizer how Qt orders threads.
add_library(qt_for_thread_sanitizer OBJECT tests/main/QtForThreadSanitizer.cpp)
target_include_directories(qt_for_thread_sanitizer SYSTEM PRIVATE ${Qt5Core_INCLUDE_DIRS})
target_compile_options(qt_for_thread_sanitizer PRIVATE -fPIC)
set_property(TARGET Qt5::Core APPEND PROPERTY INTERFACE_SOURCES
             $<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:$<TARGET_OBJECTS:qt_for_thread_sanitizer>>)

# Deferred, since ctest must read it after the lists of tests.
cmake_language(DEFER CALL set_property DIRECTORY APPEND PROPERTY TEST_INCLUDE_FILES
               ${PROJECT_SOURCE_DIR}/cmake/ThreadSanitizerTests.cmake)

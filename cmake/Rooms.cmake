# corvane_room(NAME FOLDER DEPENDS...): a folder's sources as a static library NAME, and the tests in tests/NAME as the
# program test_NAME. Folders are read anew on each build, so a new file needs no entry anywhere. A folder "main" in a
# room holds programs and stays out of its library; a CMakeLists.txt in the folder is read after the library is made,
# for what is generated at build time.
function(corvane_room name folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp ${PROJECT_SOURCE_DIR}/${folder}/*.h)
  list(FILTER sources EXCLUDE REGEX "/${folder}/main/")
  add_library(${name} STATIC ${sources})
  corvane_uses_qt(qt ${ARGN})
  if(qt)
    # Without the dependency a header that is new to an old build folder would not be looked at.
    set_target_properties(${name} PROPERTIES AUTOMOC ON AUTOGEN_TARGET_DEPENDS "${sources}")
  endif()
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/source
                                            ${PROJECT_SOURCE_DIR}/source/common)
  target_link_libraries(${name} PUBLIC ${ARGN})
  if(EXISTS ${PROJECT_SOURCE_DIR}/${folder}/CMakeLists.txt)
    add_subdirectory(${PROJECT_SOURCE_DIR}/${folder})
  endif()

  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${name}/*.cpp
                                            ${PROJECT_SOURCE_DIR}/tests/${name}/*.h)
  if(tests)
    add_executable(test_${name} ${tests})
    if(qt)
      target_sources(test_${name} PRIVATE ${PROJECT_SOURCE_DIR}/tests/main/QtMain.cpp)
      # From the application object's room upwards, tests run with the program's own one.
      if("app" IN_LIST ARGN OR name STREQUAL "app")
        target_compile_definitions(test_${name} PRIVATE WITH_APPLICATION_OBJECT)
      endif()
      set_target_properties(test_${name} PROPERTIES AUTOMOC ON)
      target_link_libraries(test_${name} PRIVATE Qt5::Widgets Qt5::Test)
      add_dependencies(test_${name} Zephora)
    else()
      target_link_libraries(test_${name} PRIVATE GTest::gtest_main)
    endif()
    target_include_directories(test_${name} PRIVATE ${PROJECT_SOURCE_DIR}/tests)
    target_link_libraries(test_${name} PRIVATE ${name} GTest::gmock GTest::gtest)
    if(TARGET simulators)
      target_link_libraries(test_${name} PRIVATE simulators)
    endif()
    include(GoogleTest)
    gtest_discover_tests(test_${name} TEST_PREFIX ${name}. NO_PRETTY_VALUES DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                         PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen")
  endif()
endfunction()

# Built only for who links it.
function(corvane_simulators name folder)
  file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp ${PROJECT_SOURCE_DIR}/${folder}/*.h)
  add_library(${name} STATIC EXCLUDE_FROM_ALL ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/tests)
  target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

# Sets RESULT when one of the libraries is Qt's or a room that stands on Qt.
function(corvane_uses_qt result)
  set(${result} FALSE PARENT_SCOPE)
  foreach(library ${ARGN})
    if(library MATCHES "^Qt5::" OR library MATCHES "^(support|Core|app|widgets|views|window)$")
      set(${result} TRUE PARENT_SCOPE)
    endif()
  endforeach()
endfunction()

# A compiled Qt resource, to be named among a room's libraries. Programs take it in whole: nothing of a static library
# is linked that no code refers to, and no code refers to a picture.
function(corvane_resource name source)
  add_library(${name}_data OBJECT ${source})
  target_link_libraries(${name}_data PRIVATE Qt5::Core)
  add_library(${name} INTERFACE)
  target_sources(${name} INTERFACE
                 $<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:$<TARGET_OBJECTS:${name}_data>>)
endfunction()

function(corvane_program name main)
  add_executable(${name} ${main})
  target_link_libraries(${name} PRIVATE ${ARGN})
  add_dependencies(${name} Zephora)
endfunction()

# Every file in the folder is part of one program.
function(corvane_benchmarks folder)
  file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
  add_executable(bench ${sources})
  target_link_libraries(bench PRIVATE benchmark::benchmark ${ARGN})
  add_dependencies(bench Zephora)
endfunction()

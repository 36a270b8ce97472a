include(GoogleTest)

# corvane_module(NAME FOLDER DEPENDS... [TEST_DEPENDS ...])
#
# Makes the static library NAME from the sources below FOLDER, and the program test_NAME from the matching folder below
# tests/. Folders are globbed on each build, so a new file needs no entry anywhere. Left out are the subfolder "main",
# which holds programs, and subfolders that were declared as modules before. A CMakeLists.txt in FOLDER is read after
# the library is made, for what is generated at build time.
#
# Headers are included by their path from the project's root, without "source/" or "source/common/".
function(corvane_module name folder)
  cmake_parse_arguments(PARSE_ARGV 2 arg "" "" TEST_DEPENDS)
  set(depends ${arg_UNPARSED_ARGUMENTS})
  string(REGEX REPLACE "^source/(common/)?" "" prefix ${folder})

  corvane_claim_sources(sources ${folder})
  add_library(${name} STATIC ${sources})
  corvane_publish_headers(${name} PUBLIC ${folder} ${prefix})
  target_link_libraries(${name} PUBLIC ${depends})
  corvane_depends_on(qt ${name} "^Qt5::")
  if(qt)
    # Without the dependency, moc would miss a header that is new to an existing build folder.
    set_target_properties(${name} PROPERTIES AUTOMOC ON AUTOGEN_TARGET_DEPENDS "${sources}")
  endif()
  if(EXISTS ${PROJECT_SOURCE_DIR}/${folder}/CMakeLists.txt)
    add_subdirectory(${PROJECT_SOURCE_DIR}/${folder})
  endif()

  corvane_test_program(test_${name} tests/${prefix} ${name} ${arg_TEST_DEPENDS})
endfunction()

# The GoogleTest program NAME from the sources below FOLDER, if there are any. Each test runs in a process, and so in a
# network namespace, of its own.
function(corvane_test_program name folder)
  corvane_claim_sources(sources ${folder})
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources} ${PROJECT_SOURCE_DIR}/tests/main/PrivateNetwork.cpp)
  corvane_publish_headers(${name} PRIVATE tests tests)
  target_link_libraries(${name} PRIVATE ${ARGN} GTest::gmock GTest::gtest)

  corvane_depends_on(hardware ${name} "^devices$")
  if(hardware)
    target_link_libraries(${name} PRIVATE simulators)
  endif()
  corvane_depends_on(qt ${name} "^Qt5::")
  if(qt)
    target_sources(${name} PRIVATE ${PROJECT_SOURCE_DIR}/tests/main/QtMain.cpp)
    set_target_properties(${name} PROPERTIES AUTOMOC ON)
    target_link_libraries(${name} PRIVATE Qt5::Widgets Qt5::Test)
    add_dependencies(${name} Zephora)
  else()
    target_link_libraries(${name} PRIVATE GTest::gtest_main)
  endif()
  corvane_depends_on(application ${name} "^app$")
  if(application)
    target_compile_definitions(${name} PRIVATE WITH_APPLICATION_OBJECT)
  endif()

  string(REGEX REPLACE "^test_" "" prefix ${name})
  gtest_discover_tests(${name} TEST_PREFIX ${prefix}. NO_PRETTY_VALUES DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                       PROPERTIES ENVIRONMENT "QT_QPA_PLATFORM=offscreen")
endfunction()

# A library of simulators from the sources below FOLDER, which lies in tests/. It is built only for targets that link it.
function(corvane_simulators name folder)
  corvane_claim_sources(sources ${folder})
  add_library(${name} STATIC EXCLUDE_FROM_ALL ${sources})
  string(REGEX REPLACE "^tests/" "" prefix ${folder})
  corvane_publish_headers(${name} PUBLIC ${folder} ${prefix})
  target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

# A compiled Qt resource, to be named among a module's dependencies. Programs link its object file directly: nothing of
# a static library is linked unless code refers to it, and no code refers to a picture.
function(corvane_resource name source)
  add_library(${name}_data OBJECT ${source})
  target_link_libraries(${name}_data PRIVATE Qt5::Core)
  add_library(${name} INTERFACE)
  target_sources(${name} INTERFACE
                 $<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:$<TARGET_OBJECTS:${name}_data>>)
endfunction()

# The resource NAME with FILES in the folder PREFIX.
function(corvane_file_resource name prefix)
  set(folder ${CMAKE_CURRENT_BINARY_DIR})
  set(entries "")
  foreach(file ${ARGN})
    get_filename_component(alias ${file} NAME)
    # Relative, since the name of the project's folder may have characters that mean something in XML.
    file(RELATIVE_PATH path ${folder} ${file})
    string(APPEND entries "<file alias=\"${alias}\">${path}</file>\n")
  endforeach()
  # Written only when it changes, or every ./run would link the programs again.
  file(CONFIGURE OUTPUT ${folder}/${name}.qrc
       CONTENT "<RCC><qresource prefix=\"${prefix}\">\n${entries}</qresource></RCC>\n")
  add_custom_command(
    OUTPUT ${folder}/${name}.cpp
    COMMAND ${PROJECT_SOURCE_DIR}/cmake/whole-file ${folder}/${name}.cpp
            $<TARGET_FILE:Qt5::rcc> --name ${name} ${folder}/${name}.qrc
    DEPENDS ${ARGN} ${folder}/${name}.qrc
    VERBATIM)
  corvane_resource(${name} ${folder}/${name}.cpp)
endfunction()

function(corvane_program name main)
  add_executable(${name} ${main})
  target_link_libraries(${name} PRIVATE ${ARGN})
  add_dependencies(${name} Zephora)
endfunction()

# The program "bench" from every file in FOLDER. It may use the tests' helpers.
function(corvane_benchmarks folder)
  corvane_claim_sources(sources ${folder})
  corvane_program(bench "${sources}" benchmark::benchmark ${ARGN})
  target_sources(bench PRIVATE ${PROJECT_SOURCE_DIR}/tests/main/PrivateNetwork.cpp)
  corvane_publish_headers(bench PRIVATE tests tests)
endfunction()

# Sets RESULT to the sources below FOLDER that no earlier call has taken.
function(corvane_claim_sources result folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp ${PROJECT_SOURCE_DIR}/${folder}/*.h)
  list(FILTER sources EXCLUDE REGEX "/${folder}/main/")
  get_property(claimed GLOBAL PROPERTY CORVANE_CLAIMED_SOURCES)
  list(REMOVE_ITEM sources "" ${claimed})
  set_property(GLOBAL APPEND PROPERTY CORVANE_CLAIMED_SOURCES ${sources})
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# Lets TARGET include the headers in FOLDER as "PREFIX/...". This is what enforces the layers: the include path is a
# folder that holds nothing but a link to FOLDER, so the headers of a module that isn't linked can't be found.
function(corvane_publish_headers target scope folder prefix)
  string(MAKE_C_IDENTIFIER ${prefix} root)
  set(root ${CMAKE_BINARY_DIR}/include/${root})
  cmake_path(GET prefix PARENT_PATH parent)
  file(MAKE_DIRECTORY ${root}/${parent})
  file(CREATE_LINK ${PROJECT_SOURCE_DIR}/${folder} ${root}/${prefix} SYMBOLIC)
  target_include_directories(${target} ${scope} ${root})
endfunction()

# Sets RESULT to whether TARGET links, directly or not, a library whose name matches PATTERN.
function(corvane_depends_on result target pattern)
  set(pending ${target})
  set(seen "")
  while(pending)
    list(POP_FRONT pending library)
    if(library MATCHES "${pattern}")
      set(${result} TRUE PARENT_SCOPE)
      return()
    endif()
    if(TARGET ${library} AND NOT library IN_LIST seen)
      list(APPEND seen ${library})
      get_target_property(libraries ${library} LINK_LIBRARIES)
      if(libraries)
        list(APPEND pending ${libraries})
      endif()
    endif()
  endwhile()
  set(${result} FALSE PARENT_SCOPE)
endfunction()

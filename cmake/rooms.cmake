# The build finds a new file through its folder's glob, but does not run moc for it, since the list of
# files is no dependency of that step. So the step is made to run whenever the list has changed.
function(gondavel_run_moc_for_new_files target)
  get_target_property(sources ${target} SOURCES)
  if(NOT "${${target}_SOURCES}" STREQUAL "${sources}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${target}_autogen/timestamp)
    set(${target}_SOURCES "${sources}" CACHE INTERNAL "")
  endif()
endfunction()

# AUTOUIC does not tell the build which headers it makes, so a changed form would be compiled only by
# the build after the next. The headers have a target of their own, as resources have: a command that
# belongs to a room would wait for the libraries of all rooms below, and the room's files for it.
function(gondavel_forms target folder)
  set(headers)
  foreach(form IN LISTS ARGN)
    get_filename_component(name ${form} NAME_WE)
    set(header ${folder}/ui_${name}.h)
    add_custom_command(OUTPUT ${header}
      COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
      COMMAND Qt6::uic -o ${header} ${form}
      DEPENDS ${form}
      VERBATIM)
    list(APPEND headers ${header})
  endforeach()
  if(headers)
    add_custom_target(${target}_forms DEPENDS ${headers})
    add_dependencies(${target} ${target}_forms)
    target_include_directories(${target} PRIVATE ${folder})
  endif()
endfunction()

function(gondavel_resources target)
  if(ARGN)
    add_library(${target}_resources OBJECT ${ARGN})
    target_sources(${target} PRIVATE $<TARGET_OBJECTS:${target}_resources>)
  endif()
endfunction()

# Everything below a room's folder data/ is a resource, ":/ROOM/...", so that a new list needs no entry
# anywhere. The room's code asks for them with Q_INIT_RESOURCE(ROOM_data).
function(gondavel_data name folder result)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${folder}/data ${folder}/data/*.txt)
  if(NOT files)
    return()
  endif()
  set(entries)
  foreach(file IN LISTS files)
    string(APPEND entries "    <file alias=\"${file}\">${folder}/data/${file}</file>\n")
  endforeach()
  set(list ${CMAKE_CURRENT_BINARY_DIR}/${name}_data.qrc)
  # Written only when it differs: otherwise each configuring would pack all data again.
  file(CONFIGURE OUTPUT ${list} @ONLY CONTENT
    "<RCC>\n  <qresource prefix=\"/${name}\">\n${entries}  </qresource>\n</RCC>\n")
  set(${result} ${list} PARENT_SCOPE)
endfunction()

function(gondavel_compile_alone folder)
  foreach(file IN LISTS ARGN)
    if(NOT EXISTS ${folder}/${file})
      message(FATAL_ERROR "${folder}/${file} is to be compiled alone, but isn't there")
    endif()
    set_source_files_properties(${folder}/${file} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
  endforeach()
endfunction()

# A room is a folder under src/ and one static library. Its headers are found only by the rooms
# that name it under USES (or name one that does), so an include against the arrows does not build.
# A large room has subfolders by subject; they need nothing here.
# Headers are included by their bare name, which therefore has to be unique.
# Files are compiled ten at a time (CMAKE_UNITY_BUILD), so names in unnamed namespaces have to be unique
# in their room, but for files named under ALONE.
function(gondavel_room name)
  cmake_parse_arguments(ROOM "" "" "USES;LIBS;ALONE" ${ARGN})
  set(folder ${PROJECT_SOURCE_DIR}/src/${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS
    ${folder}/*.cpp ${folder}/*.h)
  file(GLOB_RECURSE resources CONFIGURE_DEPENDS ${folder}/*.qrc)
  file(GLOB_RECURSE forms CONFIGURE_DEPENDS ${folder}/*.ui)

  foreach(source IN LISTS sources forms)
    if(source MATCHES "\\.(h|ui)$")
      get_filename_component(header ${source} NAME)
      get_property(owner GLOBAL PROPERTY gondavel_owner_of_${header})
      if(owner)
        message(FATAL_ERROR "${header} is in ${name} and in ${owner}: give one of them another name")
      endif()
      set_property(GLOBAL PROPERTY gondavel_owner_of_${header} ${name})
    endif()
  endforeach()

  add_library(room_${name} STATIC ${sources})
  gondavel_forms(room_${name} ${CMAKE_CURRENT_BINARY_DIR}/forms/${name} ${forms})
  set(data)
  gondavel_data(${name} ${folder} data)
  gondavel_resources(room_${name} ${resources} ${data})
  gondavel_compile_alone(${folder} ${ROOM_ALONE})
  gondavel_run_moc_for_new_files(room_${name})
  set(include_folders ${folder})
  foreach(source IN LISTS sources)
    if(source MATCHES "\\.h$")
      get_filename_component(include_folder ${source} DIRECTORY)
      list(APPEND include_folders ${include_folder})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES include_folders)
  target_include_directories(room_${name} PUBLIC ${include_folders})
  # So that the target all_verify_interface_header_sets compiles each header alone: files that are
  # compiled together hide an include that one of them lacks.
  set(headers ${sources})
  list(FILTER headers INCLUDE REGEX "\\.h$")
  target_sources(room_${name} PUBLIC FILE_SET HEADERS BASE_DIRS ${folder} FILES ${headers})
  set_target_properties(room_${name} PROPERTIES VERIFY_INTERFACE_HEADER_SETS ON)
  foreach(lower IN LISTS ROOM_USES)
    target_link_libraries(room_${name} PUBLIC room_${lower})
  endforeach()
  target_link_libraries(room_${name} PUBLIC ${ROOM_LIBS})
endfunction()

# All tests of one room make one program. They may use the room, what it uses, and the helpers of
# tests/support and tests/stand that are named.
function(gondavel_test name)
  cmake_parse_arguments(TEST "" "" "USES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${name}/*.cpp)
  add_executable(test_${name} ${sources})
  gondavel_run_moc_for_new_files(test_${name})
  target_link_libraries(test_${name} PRIVATE room_${name} test_support ${TEST_USES})
  add_test(NAME ${name} COMMAND test_${name})
  set_tests_properties(${name} PROPERTIES
    TIMEOUT 600
    ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LC_ALL=C.UTF-8;TZ=Europe/Moscow;LSAN_OPTIONS=suppressions=${PROJECT_SOURCE_DIR}/tests/support/leaks.supp:print_suppressions=0")
endfunction()

# Project files of the data folder. Their generator is a part of the system itself, so they are made after the folders
# are compiled; whoever needs them depends on project_files.
add_executable(make_projects tools/projects/make_projects.cpp)
target_link_libraries(make_projects project)
# One file stands for all that are made with it.
add_custom_command(
  OUTPUT ${DATA_FOLDER}/SYSINIT2.DAT
  COMMAND make_projects ${CATALOGUE} ${DATA_FOLDER}
  DEPENDS make_projects ${CATALOGUE}/projects.txt
  COMMENT "Project files"
  VERBATIM)
add_custom_target(project_files ALL DEPENDS ${DATA_FOLDER}/SYSINIT2.DAT)

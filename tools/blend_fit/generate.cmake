# The vapour of the blends R404A to R744 is answered from fits to the reference equations. They stand in the repository;
# to make them anew after a change of the fluid files:
#   ninja -C build blend_fit && build/bin/blend_fit build/DATA/ > src/refrig/mixtures/blend_vapour_coefficients.h
add_executable(blend_fit EXCLUDE_FROM_ALL tools/blend_fit/fit_blends.cpp tools/blend_fit/vapour_samples.cpp)
target_include_directories(blend_fit PRIVATE tools)
target_link_libraries(blend_fit refrig)

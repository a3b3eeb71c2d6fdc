# The order catalogue of the data folder. Its generator is a part of the system itself, so it is made after the folders
# are compiled; whoever needs it depends on order_files.
add_executable(make_order_data tools/orders/make_order_data.cpp)
target_link_libraries(make_order_data order)
# One file stands for all three.
add_custom_command(
  OUTPUT ${DATA_FOLDER}/orderdata/osinx.dat
  COMMAND make_order_data ${CATALOGUE}/order_codes.txt ${DATA_FOLDER}/orderdata
  DEPENDS make_order_data ${CATALOGUE}/order_codes.txt
  COMMENT "Order catalogue"
  VERBATIM)
add_custom_target(order_files ALL DEPENDS ${DATA_FOLDER}/orderdata/osinx.dat)

# The fluid database of the plate library.
generate_product_data(plate_fluid_data "Fluids of the plate library"
  SCRIPT plate_fluids/make_plate_fluids.py
  ARGUMENTS ${CATALOGUE}/plate_fluids.txt ${DATA_FOLDER}/FL_DATA.BNR
  TABLES plate_fluids.txt
  INTO ${DATA_FOLDER}
  FILES FL_DATA.BNR)

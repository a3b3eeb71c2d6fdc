# The plate files of the data folder.
generate_product_data(plate_data "Plate data"
  SCRIPT plates/make_plate_data.py
  ARGUMENTS ${CATALOGUE}/plates.txt ${DATA_FOLDER}
  TABLES plates.txt
  INTO ${DATA_FOLDER}
  FILES THLIMITS.BNR REFCORR.BNR)

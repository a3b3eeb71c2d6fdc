# The plate files of the data folder.
generate_product_data(plate_data "Plate data"
  SCRIPT plates/make_plate_data.py
  ARGUMENTS ${CATALOGUE}/plates.txt ${DATA_FOLDER}
  TABLES plates.txt
  INTO ${DATA_FOLDER}
  FILES THLIMITS.BNR REFCORR.BNR)
# The names of the models, compiled into exchanger/.
generate_product_data(plate_names "Plate models"
  SCRIPT plates/make_plate_names.py
  ARGUMENTS ${CATALOGUE}/plates.txt ${GENERATED}/plate_names.h
  TABLES plates.txt
  INTO ${GENERATED}
  FILES plate_names.h)

# Exchanger geometry and package data of the data folder.
generate_product_data(exchanger_data "Exchanger data"
  SCRIPT exchangers/make_exchanger_data.py
  ARGUMENTS ${CATALOGUE} ${DATA_FOLDER}
  USES plates
  TABLES exchangers.txt plates.txt packages.txt
  INTO ${DATA_FOLDER}
  FILES EXCHDATA.II0 EXCHDATA.DA0 EXCHDATA.SS0 TUBEPLAT.IN0 TUBEPLAT.DA0 PIPEDATA.IN0 PIPEDATA.DA0 PACKAGES.XML)

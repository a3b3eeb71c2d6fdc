# Help texts of the data folder.
generate_product_data(help_texts "Help texts"
  SCRIPT help/make_help.py
  ARGUMENTS ${CATALOGUE} ${DATA_FOLDER}
  TABLES help.txt
  INTO ${DATA_FOLDER}
  FILES DRAV1.HL1 DRAV1.HL2)

# Geometry and efficiency tables of the second brand's screws, compiled into kesto/.
generate_product_data(kesto_tables "Tables of the second brand's screws"
  SCRIPT kesto/make_kesto_tables.py
  ARGUMENTS ${CATALOGUE} ${GENERATED}
  USES curves
  TABLES kesto_compressors.txt refrigerants.txt
  INTO ${GENERATED}
  FILES kesto_tables.h kesto_efficiencies.h)

# Curve tables of the compressors, compiled into screw/ and piston/.
generate_product_data(compressor_curves "Compressor curves"
  SCRIPT curves/make_curves.py
  ARGUMENTS ${CATALOGUE} ${GENERATED}
  TABLES refrigerants.txt compressor_curves.txt
  INTO ${GENERATED}
  FILES screw_curves.h piston_curves.h)

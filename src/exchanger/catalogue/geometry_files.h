#pragma once
#include <cstddef>
#include <string_view>
#include <vector>

#include "base/types.h"

// The data base of exchanger geometry in the data folder: records of fixed length, counted from 1, packed,
// little-endian. The files are read once and kept in memory. All lengths are in m.

namespace exchanger {

#pragma pack(push, 1)

/// One type in record 2 of the exchanger index. A blank code ends the index.
struct TypeIndexEntry {
  Text<4> type_code;
  Int list_record;  // record of its model names; their data record numbers stand in the next one
  Text<1> kind;     // E, C or X
  Text<1> mark;
  Text<20> class_code;
};
static_assert(sizeof(TypeIndexEntry) == 30);

/// A row of the bundle and its distance from the shell axis.
struct TubeRowEntry {
  Int tubes;
  Real distance;
};

/// One model of the exchanger data file.
struct ModelFileRecord {
  Text<8> stamp_date, stamp_time;
  Text<4> stamp_mark;
  Text<4> type_code;
  Text<6> model;
  Text<4> plate_type;
  Text<6> plate_designation;
  Text<10> pipe_key;
  Int tube_model, shell_model;  // duty codes
  Int passes;
  Int baffle_spaces;
  Real baffle_edge_distance;  // axis to baffle edge
  Real central_spacing, end_spacing;
  Real baffle_thickness;
  Real shell_diameter;
  Real inclination;  // degrees
  Real tube_length;
  Real tube_sheet_thickness;
  Real opening[4];  // tube inlet; tube outlet or liquid nozzle; shell inlet; shell outlet
  Real liquid_height;
  Int tubes_above_level;
  Real baffle_clearance;
  Text<1> mark;
  Real bundle_clearance;
  Int sealing_strips;
  Real separator_level;
  Real group_value[4];  // the third is the end-zone allowance
  Real pass_tubes_1_to_3[3];
  Int separator_count;
  Real separator_inlet_area;
  Real separator_dimension_1;
  Real separator_minimum_level;
  Int shell_outlet_nozzles;
  Real separator_dimension_2;
  Real shell_inlet_nozzles;
  Int nozzle_side;          // 1 above the bundle
  Real free_entrance_area;  // from here the results of `derive_tube_rows`
  TubeRowEntry tube_row[3];
  Int span_count;
  Real pass_tubes_4_to_6[3];
  Int liquid_nozzles;
  Text<53> unused;
};
static_assert(sizeof(ModelFileRecord) == 300);
static_assert(offsetof(ModelFileRecord, liquid_height) == 114);
static_assert(offsetof(ModelFileRecord, separator_count) == 167);
static_assert(offsetof(ModelFileRecord, nozzle_side) == 195);
static_assert(offsetof(ModelFileRecord, liquid_nozzles) == 243);

/// A type in record 2 of the tube-plate index, and a plate in the list record of its type. A blank key ends each list.
struct PlateIndexEntry {
  Text<4> type;
  Int list_record;
};
struct DesignationEntry {
  Text<6> designation;
  Int record;
};

/// One row of a tube plate: number of tube positions, then gap markers.
struct PlateRow {
  unsigned char tubes;
  unsigned char gaps[9];
};

/// A tube plate.
struct PlateFileRecord {
  Text<4> plate_type;
  Text<6> designation;
  Text<8> stamp_date;
  Text<4> stamp_mark;
  Real plate_diameter;
  Real row_pitch, tube_pitch;
  Text<1> arrangement;  // "S" staggered, "L" in line
  Text<1> centre_row;   // "Y": a row lies on the axis
  Text<1> tube_pitch_exceptions, row_pitch_exceptions;
  unsigned char rows, rows_below_axis, removed_tubes;
  Text<3> unused;
  PlateRow row[98];  // from the bottom
};
static_assert(sizeof(PlateFileRecord) == 1024);
static_assert(offsetof(PlateFileRecord, row) == 44);

/// A pitch that holds between two places only; the marker is the place + 128.
struct PitchException {
  unsigned char marker;
  Real pitch;
};

/// What follows each tube plate.
struct PlateCountRecord {
  unsigned char tube_pitch_exceptions;
  PitchException tube_pitch[10];
  unsigned char row_pitch_exceptions;
  PitchException row_pitch[10];
  Int tubes;
  Real centre_row_tubes;
  Real top_row_override;    // used when not positive
  Real first_row_position;  // used when not negative
  Real bundle_clearance;
  Text<1> letter;
  Real value[2];
  Text<893> unused;
};
static_assert(sizeof(PlateCountRecord) == 1024);
static_assert(offsetof(PlateCountRecord, tubes) == 102);

/// A tube.
struct PipeFileRecord {
  Text<10> key;
  Text<8> stamp_date, stamp_time;
  Text<4> stamp_mark;
  Text<40> description;
  Real outer_diameter;  // fin tip
  Real root_diameter;
  Real fin_thickness, fin_conductivity, fin_pitch;
  Real outer_surface;  // m²/m
  Real unused_94;
  Real inner_diameter, flow_section;
  Real inner_fin_height, inner_fin_thickness, inner_fin_conductivity, inner_fin_share;
  Real rib_height, roughness;
  Real wall_thickness, wall_conductivity;
  Real area_ratio;
  Real hole_clearance;
  Real mass_per_metre, moment_of_inertia, elastic_modulus;
  Int outer_kind, inner_kind, material;
  Real tube_velocity[2], shell_velocity[2];  // m/s, least and largest
  Text<14> unused;
};
static_assert(sizeof(PipeFileRecord) == 200);
static_assert(offsetof(PipeFileRecord, outer_kind) == 158);

#pragma pack(pop)

/// Reads record `number` (from 1) of a file of the data folder. False when the file or the record is missing.
bool read_file_record(std::string_view file, std::size_t record_bytes, Int number, void* record);

/// The same for the first `size` bytes of the record: the file may end behind them.
bool read_record_start(std::string_view file, std::size_t record_bytes, Int number, void* start, std::size_t size);

/// Whether the data folder has this file.
bool has_data_file(std::string_view file);

/// The types of the data base in file order; empty when the index cannot be read.
std::vector<TypeIndexEntry> type_index();

/// The models of a type in file order; empty when the type is unknown or its list cannot be read.
std::vector<Text<6>> models_of_type(std::string_view type_code);

enum class FileAnswer { found, unknown, damaged };

/// Each finds one record by its key. `damaged`: a file is missing or cut off, or the record found is not the one asked
/// for.
FileAnswer read_model_record(std::string_view type_code, std::string_view model, ModelFileRecord& record);
FileAnswer read_tube_plate(std::string_view plate_type, std::string_view designation, PlateFileRecord& plate,
                           PlateCountRecord& count);
FileAnswer read_pipe(std::string_view key, PipeFileRecord& pipe);

/// Forgets what is kept in memory, for a data folder that has changed.
void forget_geometry_files();

}  // namespace exchanger

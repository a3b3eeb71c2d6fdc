/*
 * Walks down the rows of a tube plate, turns gaps and pitches into tube centres and lists these in
 * a text file. Placing keeps the running row number and height: it finds the top row first, then
 * places the left and right half of each row and steps down by a pitch. Pitch looks up the
 * distances that differ from the usual one, and find_row_starts gives the x where the halves
 * begin. Callers get the tubes in the order of this walk and rely on the top row coming first.
 */
#include "olderdata/tube_placing.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <optional>
#include <span>

#include "base/date_time.h"
#include "base/formatter.h"
#include "exchanger/catalogue/baffle_geometry.h"
#include "platform/paths.h"

namespace olderdata {
namespace {

using exchanger::PitchException;
using exchanger::PlateRow;

constexpr int marker_offset = 128;         // a byte holds a signed place plus this
constexpr int range_mark = 254;            // stands between the first and the last place of a gap
constexpr double centre_tolerance = 1e-5;  // m

/// The usual distance between rows or tubes, and the places where another holds.
struct Pitch {
  double usual;
  // A view into the plate's own table, so the plate must outlive it. It is empty unless the flag
  // is "Y", and a count beyond the table is cut to its size.
  std::span<const PitchException> exceptions;

  Pitch(Real pitch, const Text<1>& flag, std::span<const PitchException> table, std::size_t count)
      : usual(pitch), exceptions(table.first(flag == "Y" ? std::min(count, table.size()) : 0)) {}

  /// The last exception for `place`.
  std::optional<double> exception(int place) const {
    // Away from the centre, exception p is for the step between places p and p + 1: marker 126 is
    // place -2, the step between -2 and -1.
    std::optional<double> found;
    for (const PitchException& entry : exceptions)
      if (entry.marker - marker_offset == place) found = double(entry.pitch);
    return found;
  }

  double at(int place) const { return exception(place).value_or(usual); }

  /// Between rows, several exceptions for one place add up.
  double summed_at(int place) const {
    // With a usual 0.030 and entries of 0.040 and 0.050 for one place this gives 0.030 + 0.010 +
    // 0.020 = 0.060, where exception() gives 0.050.
    double pitch = usual;
    for (const PitchException& entry : exceptions)
      if (entry.marker - marker_offset == place) pitch += entry.pitch - usual;
    return pitch;
  }
};

bool is_gap(const PlateRow& row, int place) {
  const int marker = place + marker_offset;
  const int count = int(std::size(row.gaps));
  for (int i = 0; i < count; ++i) {
    // The entries 125, 254, 130 close places -3 to 2. In the first or last slot the mark lacks a
    // neighbour and is compared like a plain marker.
    const bool range = row.gaps[i] == range_mark && i > 0 && i + 1 < count;
    if (range ? row.gaps[i - 1] <= marker && marker <= row.gaps[i + 1] : row.gaps[i] == marker) return true;
  }
  return false;
}

/// Where the two halves of a row begin, by its parity: an odd row has a place on the centre line.
struct RowStarts {
  double left[2], right[2];
  double beside_centre;  // from the centre tube to its right neighbour
};

// Without exceptions a pitch of 0.030 gives left starts of -0.015 (even row) and -0.030 (odd), and
// right starts of 0.015 and 0, whatever the top row is. An exception beside the centre is read by
// the parity of the top row; rows of the other parity are shifted from it by half a usual pitch.
RowStarts find_row_starts(const Pitch& pitch, bool odd_top_row) {
  const double half = pitch.usual / 2;
  const auto left = pitch.exception(-1), right = pitch.exception(0);
  if (odd_top_row) {
    const double odd_left = left ? -*left / 2 : -pitch.usual;
    const double beside_centre = right.value_or(-odd_left);
    return {{odd_left + half, odd_left}, {beside_centre - half, 0}, beside_centre};
  }
  const double even_left = -pitch.at(-1) / 2;
  return {{even_left, even_left - half}, {right ? *right - half : -even_left, 0}, half - even_left};
}

class Placing {
 public:
  explicit Placing(const TubePlate& source)
      : plate_(source.plate),
        count_(source.count),
        rows_(std::min<int>(plate_.rows, std::size(plate_.row))),
        centre_row_(plate_.centre_row == "Y"),
        row_pitch_(plate_.row_pitch, plate_.row_pitch_exceptions, count_.row_pitch, count_.row_pitch_exceptions),
        tube_pitch_(plate_.tube_pitch, plate_.tube_pitch_exceptions, count_.tube_pitch, count_.tube_pitch_exceptions) {}

  PlacedTubes place_all() {
    if (rows_ == 0) return {};
    const int top_parity = plate_.row[rows_ - 1].tubes % 2;
    const RowStarts starts = find_row_starts(tube_pitch_, top_parity == 1);
    go_to_top_row();
    // Needs the row number set by go_to_top_row(). Six rows without a centre row run from 3 to -3,
    // as number 0 is passed but stays empty; seven rows with one have the same ends, hence the 1.
    // Below a negative override number 0 is not passed at all.
    const int bottom_row = row_ - rows_ + (count_.top_row_override < 0 || centre_row_ ? 1 : 0);
    for (int left = rows_; row_ >= bottom_row && left > 0; --row_) {
      if (row_ == 0 && !centre_row_) {
        // From row 1 to row -1 two pitches are subtracted, those of places 0 and -1. Giving one
        // back takes 0.015 to -0.015 for a pitch of 0.030.
        y_ += row_pitch_.usual;  // this number has no row
      } else {
        const PlateRow& row = plate_.row[--left];
        if (row.tubes > 0) place_row(row, plate_.arrangement == "L" ? top_parity : row.tubes % 2, starts);
      }
      y_ -= row_pitch_.summed_at(row_ - 1);
    }
    return std::move(placed_);
  }

 private:
  // An override of zero or less is itself the height of the top row. A positive one is not used as
  // a height: the pitches are then summed from the axis.
  void go_to_top_row() {
    const Real top = count_.top_row_override, first = count_.first_row_position;
    row_ = rows_ - plate_.rows_below_axis;
    const bool all_below = row_ == 0;
    if (all_below || centre_row_) --row_;
    const int first_marker = all_below || (!centre_row_ && first < 0) ? -1 : 0;
    y_ = row_pitch_.at(first_marker) / (centre_row_ ? 1 : 2);
    if (top <= 0) {
      y_ = top;
      if (top == 0) row_ = 0;
    } else if (row_ == 0) {
      y_ = 0;
    } else if (row_ == -1) {
      y_ = -y_;
    } else {
      if (first >= 0) y_ = first;
      // Row 3 without a centre row, at a pitch of 0.030, gets 0.015 + 0.030 + 0.030 = 0.075.
      for (int below = 1; below < row_; ++below) y_ += row_pitch_.summed_at(below);
    }
  }

  void place_row(const PlateRow& row, int parity, const RowStarts& starts) {
    const int half = row.tubes / 2;
    double x = starts.left[parity];
    if (half > 0) place(row, -1, x);
    for (int at = -2; at >= -half; --at) {
      // x moves on over a gap too, so the tubes behind it keep their positions.
      x -= tube_pitch_.at(at);
      if (place(row, at, x)) placed_.leftmost = std::min(placed_.leftmost, Real(x));
    }
    const int first = parity == 1 ? 0 : 1;
    x = starts.right[parity];
    place(row, first, x);
    for (int at = first + 1; at <= half; ++at) {
      x += tube_pitch_.exception(at - 1).value_or(at == 1 ? starts.beside_centre : tube_pitch_.usual);
      if (place(row, at, x)) placed_.rightmost = std::max(placed_.rightmost, Real(x));
    }
  }

  /// False when the row has a gap there.
  bool place(const PlateRow& row, int at, double& x) {
    if (is_gap(row, at)) return false;
    // Summed pitches can miss zero by rounding. The corrected values carry on into later steps,
    // since y_ is a member and x a reference, and the tubes of one row share exactly the same y.
    if (std::abs(y_) < centre_tolerance) y_ = 0;
    if (std::abs(x) < centre_tolerance) x = 0;
    placed_.tubes.push_back({row_, Real(x), Real(y_)});
    placed_.bundle_diameter = std::max(placed_.bundle_diameter, Real(2 * std::hypot(x, y_)));
    return true;
  }

  const exchanger::PlateFileRecord& plate_;
  const exchanger::PlateCountRecord& count_;
  const int rows_;
  const bool centre_row_;
  const Pitch row_pitch_, tube_pitch_;
  int row_ = 0;
  double y_ = 0;
  PlacedTubes placed_;
};

Text<15> edge_note(const PlacedTube& tube, Real plate_diameter, const exchanger::EdgeClearances& limits) {
  const Real clearance = plate_diameter / 2 - std::hypot(tube.x, tube.y);
  if (clearance < limits.outside) return "outside plate !";
  return clearance < limits.near_edge ? "near plate edge" : "";
}

Status write_coordinates(const Text<4>& type, const Text<6>& model, const TubePlate& source,
                         const PlacedTubes& placed) {
  constexpr Status not_opened = 1, not_written = 2;
  std::ofstream file(platform::host_path("coord.tmp"));
  if (!file) return not_opened;
  const Real diameter = source.plate.plate_diameter;
  Text<10> date;
  Text<8> time;
  base::write_date_and_time(date, time);
  file << base::format_line("1X,A10,1X,A8,1X,A4,'-',A6,1X,F6.4,1X,I5,1X,G15.7,1X,G15.7",
                            {date, time, type, model, diameter, placed.tubes.size(), placed.leftmost, placed.rightmost})
       << "\n \n"
       << base::format_line("3X,' row ',' tube',9X,'Y',17X,'X'") << "\n " << std::string(47, '-') << '\n';

  Real shell_gap = 0;
  const auto limits = exchanger::find_edge_clearances(diameter, source.plate.tube_pitch, 0, 0, 0, shell_gap);
  int number = 0;
  for (const PlacedTube& tube : placed.tubes)
    file << base::format_line("1X,I5,1X,I5,3X,G15.7,3X,G15.7,3X,A15",
                              {tube.row, ++number, tube.y, tube.x, edge_note(tube, diameter, limits)})
         << '\n';
  // Closed before the test, so that a failure to write the last buffered lines shows as well.
  file.close();
  return file ? 0 : not_written;
}

}  // namespace

PlacedTubes find_tube_places(const TubePlate& plate) {
  return Placing(plate).place_all();
}

Status place_tubes(std::string_view type, std::string_view model, TubePlate& plate, PlacedTubes& placed) {
  placed = find_tube_places(plate);
  // Both values are set before the file is written, so they hold even when the status is not 0. A
  // plate of 0.500 with a bundle of 0.440 gets a clearance of 0.030, measured from the tube
  // centres.
  plate.count.tubes = Int(placed.tubes.size());
  plate.count.bundle_clearance = (plate.plate.plate_diameter - placed.bundle_diameter) / 2;
  return write_coordinates(type, model, plate, placed);
}

}  // namespace olderdata

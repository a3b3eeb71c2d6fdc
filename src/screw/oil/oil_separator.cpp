/*
 * Selects or checks the oil separators of a compressor stage and estimates how much oil the gas
 * still carries away. There are two routes: `select_catalogue_separator` picks from a fixed
 * catalogue by gas and oil flow, while `size_oil_separator` derives a flow area from the model and
 * compares gas speeds. Both work through `SeparatorStage`, whose references write straight into
 * `records::oil_equipment_results`. `find_oil_carry_over` and `choose_separator_connection` read
 * the designation stored there, so a separator has to be chosen before they run.
 */
#include "screw/oil/oil_separator.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <string>

#include "auxfluids/oils.h"
#include "base/formatter.h"
#include "base/temperature.h"
#include "base/text.h"
#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/vapour.h"
#include "screw/common/model_volumes.h"

namespace screw {
namespace {

namespace message = records::message;
using records::Stage;
using records::medium::r22, records::medium::r717;

/// One separator; the columns are for ammonia and for all other refrigerants.
struct CatalogueRow {
  // The last character matters too: `choose_separator_connection` reads it as the number of
  // vessels, 2 for "TRK 6041D2".
  std::string_view designation;
  Real oil_flow;     // m³/h
  Real gas_flow[2];  // m³/s; 0 = not offered
  Real area;         // m², 0 = not known
};
// `model_rows` refers to these rows by position, counted from 1. A row inserted in the middle
// shifts the numbers after it; a new one at the end leaves them valid.
constexpr CatalogueRow catalogue[] = {
    {"TRK 3015D1", 4, {0.037f, 0.028f}, 0.031f},
    {"TRK 4119D1", 6.3f, {0.074f, 0.056f}, 0.062f},
    {"TRK 4123/2716D1", 8.4f, {0.152f, 0.114f}, 0.127f},
    {"TRK 4131/3226D1", 20, {0.148f, 0}, 0.127f},
    {"TRK 4131/3226D2", 20, {0.296f, 0.189f}, 0.254f},
    {"TRK 6031/3226D2", 20, {0.548f, 0.405f}, 0.546f},
    {"TRK 6041D2", 26.3f, {0.341f, 0.305f}, 0.34f},
    {"TRK 6041/5030D2", 62, {0.548f, 0.49f}, 0.546f},
    {"TRJ 650", 9, {0.147f, 0.2f}, 0},
    {"TRK 7650/6050D2", 105, {1.03f, 0.77f}, 0.856f},
};

/// Separators that suit a compressor, numbers in the catalogue in rising size, 0 = end.
struct ModelRow {
  // One row can serve several model numbers, separated by spaces.
  std::string_view family, models;
  int candidates[4];
};
constexpr ModelRow model_rows[] = {
    {"NRV", "110", {1}},        {"NRV", "128", {2}},      {"NRV", "163", {3}},        {"NRV", "202", {4, 5, 6}},
    {"NRV", "330", {7, 8, 10}}, {"NRV", "81 83", {3, 5}}, {"NRV", "85 87", {5, 6}},   {"NRV", "89 355", {8, 10}},
    {"KRA", "236 347", {3, 5}}, {"KRA", "336", {5, 7}},   {"KRA", "436 447", {7, 8}}, {"KRA", "536", {8, 10}},
    {"LK", "24 26", {3, 5}},    {"LK", "93", {8, 10}},
};

/// Largest flow figure of each connection, m³/h · √(density/1000); columns as above.
struct ConnectionRow {
  std::string_view diameter;
  Real figure[2];
};
// The diameters must rise, because the search takes the first row that is large enough.
constexpr ConnectionRow connections[] = {
    {"50", {8.5f, 11.5f}},   {"65", {19, 24.5f}},      {"80", {22, 30}},       {"100", {58, 78}},
    {"125", {150, 180}},     {"150", {230, 290}},      {"200", {295, 400}},    {"250", {430, 600}},
    {"300", {600, 800}},     {"350", {900, 1200}},     {"400", {1300, 1700}},  {"450", {2200, 2800}},
    {"500", {3100, 4100}},   {"600", {5400, 7200}},    {"700", {8500, 12000}}, {"800", {15000, 20000}},
    {"900", {23000, 32000}}, {"1000", {30000, 40000}},
};

// Index into the two-column figures of the catalogue and the connections.
int column() {
  return records::refrigerant_selection.code == r717 ? 0 : 1;
}

// Ties the results of one stage to its compressor and cycle data. The members are references, so
// even a const object writes to the records.
struct SeparatorStage : records::StageView {
  records::OilSeparatorResult& separator = records::oil_equipment_results.separator[which];
  records::SeparatorCandidates& candidates = records::oil_equipment_results.candidates[which];

  explicit SeparatorStage(Stage stage) : StageView{stage} {}

  // Upper case, to match the spelling in the tables.
  std::string number() const { return base::upper_case(compressor.model_number.view()); }
  std::string model() const { return number() + base::upper_case(compressor.length_letter.view()); }
  // kg/s times m³/kg gives m³/s, for all compressors of the stage together.
  double gas_flow() const { return double(cycle.total_flow) * cycle.discharge_volume; }
};

/// The chosen separators of a stage from the catalogue.
class CatalogueSelection {
 public:
  // A fraction in the number of separators is dropped, so 2.9 counts as 2. The oil flow is
  // converted to the catalogue's unit: 0.002 m³/s in each of two compressors makes 14.4 m³/h.
  explicit CatalogueSelection(const SeparatorStage& stage)
      : stage_(stage),
        count_(std::floor(stage.record.oil_separator_number)),
        oil_flow_(stage.record.oil_flow * 3600.0 * stage.record.number_of_compressors) {
    std::string family = base::upper_case(stage.compressor.family_code.view());
    // All families that begin with "NR" share the rows of "NRV".
    if (family.starts_with("NR")) family = "NRV";
    const std::string number = stage.number();
    for (const auto& row : model_rows)
      if (row.family == family && models::holds_word(row.models, number)) row_ = &row;
  }

  // Judges the separator already named in the record. False means that it couldn't be judged; one
  // that is too small returns true, with its own message and `fits` false.
  bool check() {
    auto& fits = records::oil_equipment_results.separator_fits[stage_.which];
    // The temporary string keeps the source apart from the target, since both are the same field.
    base::copy_printable(std::string(stage_.separator.designation.padded()), stage_.separator.designation);
    fits = false;
    const auto found = std::ranges::find(catalogue, stage_.separator.designation.view(), &CatalogueRow::designation);
    if (row_ == nullptr || found == std::end(catalogue) || !find_density_factor()) return false;
    const double capacity = gas_capacity(*found);
    if (!(capacity > 0)) return false;
    stage_.separator.load = Real(stage_.gas_flow() / capacity * 100);
    // Too little oil capacity is accepted when a remark is present, such as the one that `choose`
    // leaves. Too little gas capacity is not.
    fits = stage_.gas_flow() <= capacity && (takes_oil(*found) || !stage_.separator.remark.blank());
    if (!fits) stage_.messages().raise(message::stage::oil_separator_too_small);
    return true;
  }

  // The order counts: the density factor enters each capacity, and `store` must write the
  // designation before `find_oil_carry_over` picks its curve by that name.
  void select() {
    clear_results();
    if (row_ == nullptr) {
      stage_.messages().raise(message::stage::no_oil_separator);
      stage_.messages().raise(message::stage::oil_separator_gas_flow);
      return;
    }
    if (!find_density_factor()) return stage_.messages().raise(message::stage::oil_separator_gas_flow);
    // The first size of model 202 is for the short one with the male rotor driven only.
    const bool skip_first = row_->models == "202" && !(stage_.compressor.length_letter == "S" &&
                                                       stage_.compressor.drive_letter == records::drive::male);
    // The skip goes by position in the model row, before the refrigerant is looked at. For
    // refrigerants other than ammonia this size drops out anyway, since its second gas flow is 0.
    const auto rows = candidates(skip_first ? 1 : 0);
    list(rows);
    const CatalogueRow* chosen = choose(rows);
    store(chosen);
    // Area of all separators together. With none chosen it is 0, and the carry-over figures are
    // just set to zero.
    const double area = chosen != nullptr ? count_ * chosen->area : 0;
    const DischargeGas gas{stage_.cycle.discharge_temperature, stage_.cycle.discharge_pressure, stage_.cycle.total_flow,
                           Real(stage_.gas_flow())};
    const Status status = find_oil_carry_over(stage_.which, stage_.record.oil_number, gas, Real(area));
    // A missing area is no failure of the computation, so it gets no message here.
    if (status != 0 && area != 0) {
      stage_.messages().raise(message::stage::carry_over_failed);
    } else {
      stage_.messages().clear(message::stage::carry_over_failed);
    }
  }

 private:
  using Rows = std::array<const CatalogueRow*, 4>;  // null = end

  // Valid only after `find_density_factor`; until then the factor is 1. Two "TRK 4123/2716D1" take
  // 2 · 0.114 = 0.228 m³/s of R22.
  double gas_capacity(const CatalogueRow& row) const { return count_ * row.gas_flow[column()] * density_factor_; }
  bool takes_oil(const CatalogueRow& row) const { return count_ * row.oil_flow >= oil_flow_; }
  double oil_distance(const CatalogueRow& row) const { return std::abs(count_ * row.oil_flow - oil_flow_); }

  /// The second column was measured with R22; denser gas needs more room.
  bool find_density_factor() {
    const Int medium = records::refrigerant_selection.code;
    // Each of these two has a column measured with it, so the factor stays 1.
    if (medium == r717 || medium == r22) return true;
    Status status = 0, member_status = 0;
    const double volume = refrig::vapour_volume(r22, stage_.cycle.discharge_pressure,
                                                stage_.cycle.discharge_temperature, status, member_status);
    if (status != 0 || !(volume > 0) || !(stage_.cycle.discharge_volume > 0)) return false;
    // Compares the gas with R22 at the same pressure and temperature. At 0.0081 m³/kg against 0.01
    // for R22 the factor is √0.81 = 0.9, and 0.189 m³/s shrinks to 0.170. The cap gives lighter
    // gas no extra capacity.
    density_factor_ = std::min(1.0, std::sqrt(stage_.cycle.discharge_volume / volume));
    return true;
  }

  void clear_results() {
    auto& separator = stage_.separator;
    // `choose_separator_connection` leaves a filled text alone, so the old one must go before a
    // new size can be found. For this one type it is kept.
    if (stage_.record.compressor_type_code != models::type::nrv_355) separator.nozzle_text = "";
    separator.oversize = 0;
    separator.maximum_gas_flow = 0;
    separator.designation = "";
    // Has to be blank before `choose` runs, because `store` tells from it whether oil or gas was
    // the obstacle.
    separator.remark = "";
    std::ranges::fill(stage_.candidates.designation, Text<16>());
    // -1 marks a slot without a candidate.
    std::ranges::fill(stage_.candidates.capacity, -1.0f);
    stage_.messages().clear({message::stage::special_oil_separator, message::stage::oil_separator_gas_flow,
                             message::stage::oil_separator_oil_flow, message::stage::no_oil_separator});
  }

  /// Candidates that are offered for this refrigerant.
  Rows candidates(int first) const {
    Rows rows{};
    int count = 0;
    for (int i = first; i < 4 && row_->candidates[i] != 0; ++i) {
      const CatalogueRow& row = catalogue[row_->candidates[i] - 1];
      // Rows are packed without gaps, since the first null ends the list for `list` and `choose`.
      // For model 202 with R22, catalogue number 4 drops out and number 5 moves up.
      if (row.gas_flow[column()] > 0) rows[std::size_t(count++)] = &row;
    }
    return rows;
  }

  // Shows every candidate offered, also those too small for this stage, with its capacity in m³/h.
  void list(const Rows& rows) {
    for (std::size_t i = 0; i < rows.size() && rows[i] != nullptr; ++i) {
      stage_.candidates.designation[i] = rows[i]->designation;
      stage_.candidates.capacity[i] = Real(gas_capacity(*rows[i]) * 3600);
    }
  }

  // Goes up in size to the first candidate that holds both gas and oil. One that holds the gas but
  // not the oil leaves a remark, which stays even if a larger one is then chosen. With 9 m³/h of
  // oil and one separator, number 3 (8.4 m³/h) is passed over for number 5 (20 m³/h). Null when
  // none is enough.
  const CatalogueRow* choose(const Rows& rows) {
    constexpr std::string_view oil_remark = "oil def.";
    for (std::size_t i = 0; i < rows.size() && rows[i] != nullptr; ++i) {
      if (stage_.gas_flow() > gas_capacity(*rows[i])) continue;
      if (!takes_oil(*rows[i])) {
        stage_.separator.remark = oil_remark;
        continue;
      }
      const CatalogueRow* next = i + 1 < rows.size() ? rows[i + 1] : nullptr;
      if (next == nullptr || oil_distance(*next) >= oil_distance(*rows[i])) return rows[i];
      stage_.separator.remark = oil_remark;
      return next;
    }
    return nullptr;
  }

  void store(const CatalogueRow* chosen) {
    auto& separator = stage_.separator;
    separator.load = 0;
    if (chosen == nullptr) {
      // A remark without a choice means that some candidate held the gas but not the oil.
      stage_.messages().raise(separator.remark.blank() ? message::stage::oil_separator_gas_flow
                                                       : message::stage::oil_separator_oil_flow);
      return;
    }
    separator.designation = chosen->designation;
    separator.maximum_gas_flow = Real(gas_capacity(*chosen));
    separator.load = Real(stage_.gas_flow() / gas_capacity(*chosen) * 100);
  }

  const SeparatorStage& stage_;
  const ModelRow* row_ = nullptr;
  const double count_;     // of compressors that run
  const double oil_flow_;  // m³/h, of all compressors
  double density_factor_ = 1;
};

/// Flow area in m² of the separator of a second brand's model; none for models without a separator.
std::optional<double> separator_area(const KestoModel& model) {
  if (model.model.starts_with("355")) return std::nullopt;
  // In m², kept between 0.09 and 0.71: a model flow of 0.5 gives 0.3, while 0.1 would give 0.06
  // and is raised to 0.09.
  return std::clamp(0.6 * model.flow, 0.09, 0.71);
}

/// Highest speed of the discharge gas in m/s.
double gas_speed_limit(const SeparatorStage& stage) {
  constexpr double feet_per_minute = 0.005078;
  // The lower bound keeps the division below from meeting a zero volume.
  const double volume = std::max(stage.cycle.discharge_volume, 0.00001f);
  // For ammonia the limit falls as the gas gets denser. The factor turns kg/m³ into lb/ft³: at 0.1
  // m³/kg, 10 kg/m³ are 0.624 lb/ft³, which gives about 147 ft/min or 0.75 m/s. Other refrigerants
  // get a fixed limit, 0.58 m/s in the high stage and 0.61 m/s otherwise.
  if (records::refrigerant_selection.code == r717)
    return feet_per_minute * 118.73 * std::pow(0.06242797 / volume, -0.4527);
  return feet_per_minute * (stage.which == Stage::high ? 115 : 120);
}

}  // namespace

// In select mode the old results are wiped and a designation is made up from the area; otherwise
// the name stays. Speed, load and capacity are computed anew in either case, provided the model
// has an area.
void size_oil_separator(SeparatorMode mode, Stage which) {
  const SeparatorStage stage(which);
  auto& separator = stage.separator;
  if (mode == SeparatorMode::select) {
    separator.oversize = 0;
    separator.maximum_gas_flow = separator.load = 0;
    std::ranges::fill(separator.carry_over, 0.0f);
    std::ranges::fill(separator.carry_over_rate, 0.0f);
    separator.designation = "";
    separator.remark = "";
    stage.candidates = {};
  }
  const auto model = std::ranges::find(kesto_models, stage.model(), &KestoModel::model);
  const auto own_area = model == kesto_models.end() ? std::nullopt : separator_area(*model);
  if (!own_area) return stage.messages().raise(message::stage::no_oil_separator);
  stage.messages().clear(message::stage::no_oil_separator);

  const double running = stage.record.oil_separator_number;
  if (mode == SeparatorMode::select) {
    constexpr double one_vessel = 0.18;  // m²
    // The name carries the area in cm², filled up to four digits: 0.3 m² becomes "TRK 3000D1" and
    // 0.09 m² "TRK 0900D1". The upper bound of 0.71 m² keeps it within four digits.
    separator.designation = base::format_line("('TRK ',I4.4,'D1')", {int(std::lround(*own_area * 10000))});
    // An area of 0.3 m² needs 1 + 1 = 2 vessels per compressor, so two running compressors need 4.
    separator.number_of_separators = Int((1 + std::floor(*own_area / one_vessel)) * running);
    stage.candidates.designation[0] = separator.designation;
  }
  const double area = running * *own_area, limit = gas_speed_limit(stage), speed = stage.gas_flow() / area;
  separator.gas_velocity = Real(speed);
  separator.velocity_limit = Real(limit);
  separator.load = Real(speed / limit * 100);
  // A load of exactly 100 % still fits.
  separator.oversize = separator.load > 100 ? 1 : 0;
  separator.maximum_gas_flow = Real(limit * area);
  stage.candidates.capacity[0] = Real(limit * area * 3600);
  if (separator.oversize != 0) {
    stage.messages().raise(message::stage::oil_separator_gas_flow);
  } else {
    stage.messages().clear(message::stage::oil_separator_gas_flow);
  }
}

// Stages without a screw compressor are left untouched. Old messages are cleared first, so that a
// repeated call shows only what holds now.
void select_catalogue_separator(SeparatorMode mode, Stage which) {
  const SeparatorStage stage(which);
  if (!stage.is_screw()) return;
  stage.messages().clear(message::stage::oil_separator_check_failed);
  stage.messages().clear(message::stage::oil_separator_too_small);
  CatalogueSelection selection(stage);
  if (mode == SeparatorMode::select) selection.select();
  if (mode == SeparatorMode::check && !selection.check())
    stage.messages().raise(message::stage::oil_separator_check_failed);
}

// Carry-over as vapour, as liquid and in total, in that order. Returns 1 when constants of
// refrigerant or oil are missing, 2 without an area or when the vapour pressure can't be computed.
// The figures are zeroed first, so a failure leaves no old values behind.
Status find_oil_carry_over(Stage which, Int oil, const DischargeGas& gas, Real area) {
  const SeparatorStage stage(which);
  auto& separator = stage.separator;
  std::ranges::fill(separator.carry_over, 0.0f);
  std::ranges::fill(separator.carry_over_rate, 0.0f);
  if (!(area > 0)) return 2;
  stage.messages().clear(message::stage::much_carry_over);

  Real oil_mass = 0, flash_point = 0, refrigerant_mass = 0;
  Status status = 0;
  refrig::find_molar_mass(records::refrigerant_selection.code, refrigerant_mass, status);
  if (status != 0 || auxfluids::find_oil_constants(oil, oil_mass, flash_point) != 0) return 1;
  // Vapour pressure of the oil from its flash point.
  const double exponent =
      (1 / (1.1 * flash_point + 220) - 1 / (gas.temperature + base::zero_celsius)) * (12.0 * flash_point + 1270);
  // A flash point of 200 and gas at 80 °C give (1/440 - 1/353.15) · 3670, about -2.05. The negated
  // comparison refuses NaN as well.
  if (!(std::abs(exponent) <= 38) || !(gas.pressure > 0)) return 2;

  const double speed = gas.volume_flow / area;
  // The ratio of the pressures times that of the molar masses makes a share by mass. It falls as
  // the gas gets faster.
  const double vapour = std::pow(10, exponent) * 133e6 / (speed + 1) * oil_mass / refrigerant_mass / gas.pressure;
  std::string name = separator.designation.str();
  // The names compared below have no spaces, unlike those in the catalogue.
  std::erase(name, ' ');
  double liquid;
  if (name == "TRK4131/3226D2" || name == "TRK6031/3226D2") {
    // These two sizes have a steep branch: 0.8 m/s gives 18.9 ppm, and from about 0.81 m/s the
    // result passes 20 and raises the message.
    liquid = speed < 0.69 ? 11.46 * speed : 101.93 * speed - 62.67;
    if (liquid > 20) stage.messages().raise(message::stage::much_carry_over);
  } else {
    // Rises to about 7.2 ppm at 0.63 m/s, then falls along the parabola and stays at 5 from 0.82
    // m/s on.
    liquid = speed < 0.63 ? 11.46 * speed : speed < 0.82 ? 5.8796 * speed * speed - 20.32 * speed + 17.659 : 5;
  }
  const double ppm[] = {vapour, liquid, vapour + liquid};
  for (int i = 0; i < 3; ++i) {
    separator.carry_over[i] = Real(ppm[i]);
    separator.carry_over_rate[i] = Real(ppm[i] * gas.mass_flow * 0.36);
  }
  // Only the total has this lower bound, so it can exceed the sum of the other two.
  separator.carry_over_rate[2] = std::max(separator.carry_over_rate[2], 0.1f);
  return 0;
}

// A model in neither list stores 0, which replaces any earlier value. For a listed one, a swept
// volume of 10 gives 53 + 192 = 245, and two compressors store 0.49. Model "355X" stores a
// negative value instead.
void store_separator_oil_value(Stage which) {
  const SeparatorStage stage(which);
  const std::string model = stage.model();
  const bool listed = models::holds_word("110S 110L 128H 163H 202S 202L 330S 330L", model) ||
                      std::ranges::find(kesto_models, model, &KestoModel::model) != kesto_models.end();
  double value = 0;
  if (listed) value = model == "355X" ? -999 : 53 + 320 * 0.06 * swept_volume(model);
  records::oil_equipment_results.separator_oil_value[stage.which] =
      Real(stage.record.number_of_compressors * value / 1000);
}

void choose_separator_connection(Stage which) {
  const SeparatorStage stage(which);
  auto& separator = stage.separator;
  base::copy_printable(std::string(separator.nozzle_text.padded()), separator.nozzle_text);
  base::copy_printable(std::string(separator.designation.padded()), separator.designation);
  // A connection that is already entered is kept. The designation must not be blank, because the
  // next line reads its last character.
  if (!separator.nozzle_text.blank() || separator.designation.blank()) return;
  // A name ending in "D2" has two vessels. One that ends in 0 or in a letter gets no connection.
  const int vessels = separator.designation.view().back() - '0';
  if (vessels < 1 || vessels > 9 || !stage.is_screw()) return;
  if (stage.compressor.has_plate_equipment()) {
    separator.vessel_count = 0;
    return;
  }
  separator.vessel_count = Real(vessels);
  const double volume = stage.cycle.discharge_volume;
  // Each vessel of each compressor has its own connection and carries only its part of the gas.
  const double flow = stage.gas_flow() / vessels / stage.record.number_of_compressors;
  // 0.1 m³/s at 0.05 m³/kg, or 20 kg/m³, gives 360 · √0.02 = 50.9, which leads to DN100 in both
  // columns.
  const double figure = flow * std::sqrt(1 / volume / 1000) * 3600;
  // The first diameter that is large enough is the smallest one. A figure beyond the last row
  // leaves the text blank.
  for (const auto& [diameter, largest] : connections)
    if (figure <= largest[column()]) {
      separator.nozzle_text = "DN" + std::string(diameter);
      return;
    }
}

}  // namespace screw

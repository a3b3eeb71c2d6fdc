// Every reciprocating compressor that a job can name, on every refrigerant that it is offered for.

#include <gtest/gtest.h>

#include <span>
#include <string>

#include "models/definition_check.h"
#include "models/type_codes.h"
#include "piston/limits/limits_common.h"
#include "piston/rating/bitz_rating.h"
#include "piston/rating/compound_rating.h"
#include "piston/rating/dwu_rating.h"
#include "piston/rating/machines.h"
#include "records/instances.h"
#include "records/medium_names.h"
#include "records/message_register.h"
#include "records/message_report.h"
#include "refrig/common/fluid_slots.h"

using namespace piston;
using models::Limit;

namespace {

namespace type = models::type;
using records::CompressorKind;
using records::Stage;

// Evaporating and condensing temperature in °C, and the superheat in K. Rows that leave out the
// superheat get 5; the R114 rows ask for 25.
struct Conditions {
  const char* about;
  Real te, tc;
  Real superheat = 5;
};

// Each set has three points that a machine of its group can run at. The low-pressure gases start
// at -10 °C where the usual ones start at -25, and go up to 55 °C instead of 45.
constexpr Conditions usual[] = {{"cold store", -25, 30}, {"water chilling", 2, 40}, {"heat pump", 10, 45}};
constexpr Conditions low_pressure[] = {{"chill room", -10, 35}, {"water chilling", 2, 40}, {"heat pump", 10, 55}};
constexpr Conditions two_stage[] = {{"cold store", -40, 35}, {"freezing", -45, 30}, {"warm country", -35, 40}};
constexpr Conditions carbon_dioxide[] = {{"cold store", -35, -8}, {"freezing", -45, -10}, {"cascade", -30, 0}};
constexpr Conditions r114[] = {{"heat pump", 30, 80, 25}, {"hot water", 40, 90, 25}, {"steam", 50, 100, 25}};

// The number and size together are one word of the model list. name() serves the failure texts
// alone, for example "KRD 108S on R717".
struct Model {
  std::string family, number, size, refrigerant;
  Int medium = 0;

  std::string name() const { return family + ' ' + number + size + " on R" + refrigerant; }
};

// Holds copies because each rating overwrites the same global records, while check_point() has to
// compare three ratings with one another.
struct Result {
  Status status = 0;
  double capacity = 0, power = 0, condenser = 0, head_loss = 0;
  double volumetric = 0, isentropic = 0;
};

// The refrigerant is asked before the kind of machine. A two-stage machine on R744 must get the
// carbon dioxide points, since the two-stage ones condense at 30 to 40 °C, around and above the
// critical point of about 31 °C.
std::span<const Conditions> conditions_of(const Model& machine, CompressorKind kind) {
  if (machine.refrigerant == "744") return carbon_dioxide;
  if (machine.refrigerant == "114") return r114;
  if (kind == CompressorKind::compound_piston) return two_stage;
  const bool thin =
      machine.refrigerant == "12" || machine.refrigerant == "134A" || machine.refrigerant.starts_with("407");
  return thin ? low_pressure : usual;
}

/// Rates the machine as the high stage, at the highest speed of a direct drive.
Result rate(const Model& machine, Real te, Real tc, Real superheat) {
  auto& compressor = records::component_definitions.compressor.high;
  records::StageRecord& stage = records::stage_data.stage.high;
  records::StageCycleRecord& cycle = records::stage_data.cycle.high;
  const records::StageAuxRecord& reference = records::stage_aux_records.high;
  // Within this loop, stage is the loop's own value and hides the record of that name; after the
  // loop the name means the record again. Both stages are filled in because a compound machine
  // works with both.
  for (const Stage stage : records::both_stages) {
    records::StageRecord& each = records::stage_data.stage[stage];
    each.evaporating_temperature = te;
    each.condensing_temperature = tc;
    each.suction_superheat = superheat;
    each.suction_line_loss = 0;
    each.liquid_subcooling = stage == Stage::high ? 2 : 0;
    each.load = 100;
  }
  // Three-digit numbers that begin with 18, such as 188, run at 970 rpm and the others at 1460.
  // The length test keeps a two-digit 18 at the higher speed.
  stage.shaft_speed = (machine.number.starts_with("18") && machine.number.size() == 3 ? 970 : 1460) / 60.0f;
  Result result;
  // The type code is read here but not set: the test runs check_compressor_definition() before the
  // first rating, and the choice between the four rating functions hangs on this code.
  const auto kind = models::compressor_kind(stage.compressor_type_code);
  if (kind == CompressorKind::compound_piston) {
    result.status = rate_compound_compressor(0, false, compressor, stage, cycle, reference);
  } else if (stage.compressor_type_code == type::dwu_3) {
    result.status = rate_dwu(StagePart::high_stage, 0, compressor, stage, cycle, reference);
  } else if (stage.compressor_type_code == type::bitz_4) {
    result.status = rate_bitz(StagePart::high_stage, 0, compressor, stage, cycle);
  } else {
    result.status = rate_piston_stage(StagePart::high_stage, 0, compressor, stage, cycle, reference);
  }
  result.capacity = stage.cooling_capacity;
  result.power = stage.shaft_power;
  result.condenser = stage.condenser_duty;
  result.volumetric = cycle.volumetric_efficiency;
  result.isentropic = cycle.isentropic_efficiency;
  for (const Stage which : records::both_stages) {
    // This relies on both_stages giving the high stage first; otherwise a single-stage machine
    // would end up without any head loss.
    if (which == Stage::low && kind != CompressorKind::compound_piston) break;
    const records::StageCycleRecord& half = records::stage_data.cycle[which];
    result.head_loss += half.mass_flow * (half.adiabatic_enthalpy - half.discharge_enthalpy);
  }
  return result;
}

// Collects the error texts for a failed assertion. It is streamed into ASSERT_EQ, which evaluates
// it only on failure, so a good rating does not pay for the report.
std::string errors() {
  records::report_messages(2, records::ReportOption::errors_only);
  std::string all;
  for (const auto& text : records::slot_record(records::message_slot::high_stage).free_text) {
    if (!text.blank()) all += text.str() + "; ";
  }
  return all;
}

// Rates the machine at the point itself and then a quarter of a degree to either side of it in
// evaporating and condensing temperature. A failed status leaves this function only, so the
// machine's other points are still tried.
void check_point(const Model& machine, const Conditions& point) {
  SCOPED_TRACE(machine.name() + ", " + point.about);
  const Result at = rate(machine, point.te, point.tc, point.superheat);
  ASSERT_EQ(at.status, 0) << errors();
  EXPECT_GT(at.volumetric, 0.4);
  EXPECT_LE(at.volumetric, 1);
  EXPECT_GT(at.isentropic, 0.4);
  EXPECT_LT(at.isentropic, 0.9);
  // Energy balance: capacity and shaft power go in, condenser duty and the heat of the heads come
  // out, equal to within 0.5 % of the condenser duty.
  EXPECT_NEAR(at.capacity + at.power, at.condenser + at.head_loss, 0.005 * at.condenser);
  EXPECT_GE(at.head_loss, -0.005 * at.condenser) << "heads give off heat";

  const auto& stage = records::stage_data.stage.high;
  // Has to come before the two ratings below, which overwrite the records with shifted points. A
  // limit may be found at this point; what counts is that the compressor is known and has limits
  // at all.
  const auto found = check_limits(models::operating_point(records::component_definitions.compressor.high, stage,
                                                          records::stage_data.cycle.high, {}, {}, Stage::high));
  EXPECT_NE(found.limit, Limit::unknown_compressor);
  EXPECT_NE(found.limit, Limit::no_limits);
  // The maker of the semi-hermetic machines gives no diagram for propylene; the check says so.
  const bool has_limits = machine.family != "BITZ" || machine.refrigerant != "1270";
  EXPECT_EQ(found.limit == Limit::unknown_refrigerant, !has_limits);

  const Result warmer = rate(machine, point.te + 0.25f, point.tc, point.superheat);
  const Result hotter = rate(machine, point.te, point.tc + 0.25f, point.superheat);
  // A quarter of a degree must raise the value, but by less than 2 %. A slope of the wrong sign or
  // a jump between two curves would fail here.
  EXPECT_GT(warmer.capacity, at.capacity);
  EXPECT_LT(warmer.capacity, 1.02 * at.capacity);
  EXPECT_GT(hotter.power, at.power);
  EXPECT_LT(hotter.power, 1.02 * at.power);
}

}  // namespace

TEST(ReciprocatingFamilies, are_rated_and_checked_throughout) {
  int machines = 0;
  for (const auto& row : models::model_rows()) {
    const auto kind = models::compressor_kind(row.type_code);
    // Screw compressors share the model table but have ratings of their own.
    if (kind == CompressorKind::screw) continue;
    models::for_each_word(row.models, [&](std::string_view model) {
      // Each model is tried with all of these refrigerants, whether it is offered for them or not;
      // the definition check further down sorts out the pairs.
      models::for_each_word(
          "502 12 22 114 744 717 134A 404A 407C 507 410A 290 1270", [&](std::string_view refrigerant) {
            // Cuts the word after three characters: 108S gives number 108 and size S, and 24 gives
            // a number with an empty size.
            Model machine{std::string(row.family_code), std::string(model.substr(0, 3)),
                          std::string(model.size() > 3 ? model.substr(3) : ""), std::string(refrigerant)};
            machine.medium = records::medium_code(refrigerant, records::MediumClass::refrigerants);
            records::reset_records();
            // The same slot number that errors() reports on.
            records::message_register.current_message_slot = 2;
            records::refrigerant_selection.code = machine.medium;
            auto& compressor = records::component_definitions.compressor.high;
            compressor.family_code = machine.family;
            compressor.model_number = machine.number;
            compressor.length_letter = machine.size;
            Text<64> message;
            // Leaves only the inner function, so the loop goes on with the next refrigerant. The
            // pair is not counted, and being turned down is no failure.
            if (models::check_compressor_definition(refrigerant, Stage::high, message) != 0) return;
            Status status = 0;
            // Done once for each machine after the reset, and then used by all of its points.
            refrig::set_up_fluid(machine.medium, status);
            ASSERT_EQ(status, 0) << machine.name();
            ++machines;
            for (const Conditions& point : conditions_of(machine, kind)) check_point(machine, point);
          });
    });
  }
  // Without this count, a model or refrigerant that the definition check wrongly turned down would
  // go unnoticed, as the remaining pairs would still pass. Each further pair that is accepted
  // raises the number by one.
  EXPECT_EQ(machines, 390);
}

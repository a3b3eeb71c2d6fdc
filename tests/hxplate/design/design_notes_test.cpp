/*
 * Checks the remarks attached to a finished calculation, by moving one value at a time across the
 * limit of a rule. Each test starts from a runner that gives no rule cause to speak, so whatever
 * text appears comes from the value just changed. Notes are gathered into the result's text, which
 * the tests compare. The general and refrigeration modes have separate rules, and the second test
 * also covers how notes are joined.
 */
#include "hxplate/design/design_notes.h"

#include <functional>

#include "tests/hxplate/open_rating.h"

namespace hxplate::test {
namespace {

/// A runner whose values give no rule anything to say.
V7Runner unremarkable(OpenRating& rating, int application_mode, PlateKind kind = PlateKind::semi_welded) {
  // Refrigeration has a rule that asks thermosiphons for cocurrent flow, so the quiet state must
  // already have it there.
  rating.calculation.duty.SetCoCurrent(application_mode == application::refrigeration);
  Plate plate = rating.plate();
  plate.kind = kind;
  V7Runner runner = rating.runner(plate);
  runner.applicationMode = application_mode;
  runner.result.plates = 82;
  for (V7SideData& side : runner.side) {
    // The figures fit together: 38 kPa in the channels and 1 kPa in each port make 40 kPa. The
    // ports then take 5 % of the total, well under the 20 % at which a rule speaks.
    side.pressureDrop = side.result.totalPressureDrop = 40e3f;
    side.result.channelPressureDrop = 38e3f;
    side.result.portPressureDrop = {1e3f, 1e3f};
    side.result.minWallTemperature = side.result.maxWallTemperature = -4;
  }
  return runner;
}

TEST(DesignNotes, EachRuleSpeaksJustBeyondItsLimit) {
  struct Case {
    int mode;
    // Changes a single value in an otherwise quiet runner. Flags and channel types also arrive as
    // a float, with anything but 0 meaning true.
    std::function<void(V7Runner&, float)> set;
    float quiet, loud;
    const char* note;
    PlateKind kind = PlateKind::semi_welded;
  };
  constexpr int general = application::general, refrigeration = application::refrigeration;
  // Each pair brackets its limit closely. For the port share, the other port keeps 1 kPa of the 40
  // in total: 6.9 + 1 gives 19.75 % and stays quiet, 7.1 + 1 gives 20.25 % and speaks. A new rule
  // needs a quiet value that leaves the other rules silent as well, because the quiet run must
  // give no text whatever. The notes given here may be cut short, as only the beginning is
  // compared.
  const Case cases[] = {
      {general, [](V7Runner& r, float v) { r.side[hot].velocity[inlet].connection = v; }, 7, 7.5f,
       "Warning: High velocity in connection! (7.5) > 7 Try Double Inlet, more units in parallel or PHE with bigger "
       "connections!"},
      // Half vapour of 2.5 kg/m³: 118.32 / √5.
      {general, [](V7Runner& r, float v) { r.side[cold].velocity[outlet].neck = v; }, 52, 55,
       "Warning: High velocity in neck! (55) > 53."},
      {general, [](V7Runner& r, float v) { r.side[hot].portPressureDrop[inlet] = v; }, -19e3f, -29e3f,
       "Note: Inlet port recovery unreasonably high! Try double inlet, more units in parallel or choose other PHE type "
       "with bigger connections! Unreliable result!"},
      {general, [](V7Runner& r, float v) { r.side[cold].result.minWallTemperature = v; }, -4, -4.2f,
       "Note : Low temp. diff. on boiling side."},
      {general, [](V7Runner& r, float v) { r.side[hot].extraLength[outlet] = v; }, 0, 2.5f,
       "Note : Extra pipe length (m) Hot 0.00/2.50 Cold 0.00/0.00"},
      {general, [](V7Runner& r, float v) { r.side[hot].fluid.liquidLimits.lower = v; }, -5, -4.9f,
       "Note: Temperatures outside temperature limits on hot side!"},
      {general, [](V7Runner& r, float v) { r.side[hot].passes = int(v); }, 1, 2,
       "Note: Heat transfer calculations not valid for unsymmetrical no of passes!"},
      {refrigeration, [](V7Runner& r, float v) { r.side[hot].result.minWallTemperature = v; }, -13, -17,
       "Note : Freezing risk!"},
      {refrigeration, [](V7Runner& r, float v) { r.side[hot].result.channelPressureDrop = v; }, 30.1e3f, 29.9e3f,
       "Note : Small channel pressure drop on one phase side (<30.0)!"},
      {refrigeration, [](V7Runner& r, float v) { r.side[cold].result.channelPressureDrop = v; }, 3760, 3740,
       "Note : Small channel pressure drop for Ammonia (<3.75)"},
      {refrigeration, [](V7Runner& r, float v) { r.side[hot].result.endVelocity[outlet].connection = v; }, 6, 6.1f,
       "Note : High velocity in outlet conn. on hot side (>6.00)!"},
      // Half vapour of 2.5 kg/m³: 100 / √5.
      {refrigeration, [](V7Runner& r, float v) { r.side[cold].result.endVelocity[outlet].connection = v; }, 44, 46,
       "Note : High velocity in outlet conn. on cold side (>4"},
      {refrigeration, [](V7Runner& r, float v) { r.side[hot].result.portPressureDrop[inlet] = v; }, 6.9e3f, 7.1e3f,
       "Note : High port pressure drop on hot side (>20.0 % of total)!"},
      {refrigeration, [](V7Runner& r, float v) { r.duty.coCurrent = v != 0; }, 1, 0,
       "Note : Cocurrent flow is prefered for thermosiphon!"},
      {refrigeration,
       [](V7Runner& r, float v) {
         r.side[cold].result.passes.sections[0].groups[0].channelType = v != 0 ? "HW" : "HG";
       },
       1, 0, "Note : Two phase side usually on welded side"},
      // The brine cools by 4 K and leaves 4 K above the refrigerant: 3.47 % are needed.
      {refrigeration, [](V7Runner& r, float v) { r.areaMargin = v; }, 0.035f, 0.034f,
       "Note : Extra end channel correction for HJ37E should be > 3 %!", PlateKind::modular},
  };
  for (const Case& c : cases) {
    for (const bool loud : {false, true}) {
      // A fresh rating for each run keeps a value set by one case from reaching the next.
      OpenRating rating(flooded_evaporator());
      V7Runner runner = unremarkable(rating, c.mode, c.kind);
      c.set(runner, loud ? c.loud : c.quiet);
      CollectNotes(runner, 0);
      if (loud)
        EXPECT_TRUE(runner.result.notes.starts_with(c.note)) << c.note << "\n" << runner.result.notes;
      else
        EXPECT_EQ(runner.result.notes, "") << c.note;
    }
  }
}

TEST(DesignNotes, FollowWhatIsThereOneALineAndRefrigerationHasItsOwnVelocityRules) {
  OpenRating rating(flooded_evaporator());
  V7Runner runner = unremarkable(rating, application::refrigeration);
  runner.result.notes = "First. ";
  // 20 m/s is far beyond the 7 at which the general rule for this same value speaks, yet
  // refrigeration stays silent.
  runner.side[hot].velocity[inlet].connection = 20;
  // The second argument is the maldistribution in percent: 9 says nothing, while 10 below is
  // already noted.
  CollectNotes(runner, 9);
  EXPECT_EQ(runner.result.notes, "First. ");
  EXPECT_EQ(runner.result.refrigerantCorrection, 1);

  rating.item.nucleateMultiplier = 0;
  runner.side[cold].result.maxWallTemperature = -9;
  CollectNotes(runner, 10);
  // The first new note follows directly on the text already there; a line break comes only between
  // the notes added in this call.
  EXPECT_EQ(runner.result.notes,
            "First. Note: Maldistribution on boiling side is 10%.\r\nNote: Nucleate boiling multiplier = 0.");

  // Maldistribution goes back to 9 so that only the zero multiplier, still set on the item, could
  // cause a note.
  runner.channelModelOn = true;
  runner.result.notes = "";
  CollectNotes(runner, 9);
  EXPECT_EQ(runner.result.notes, "") << "the channel model has no such multiplier";
}

}  // namespace
}  // namespace hxplate::test

/*
 * Runs the calculation for a series of measured points and fits the correlations to them. Each
 * point has a line in both TEST1.DAT and TEST2.DAT, one for each side. test_point puts it on the
 * cards, runs, compares, and repeats for as long as TestFit asks for another pass. TestReport only
 * words the outcome: a heading and a line per pass for the screen, and for the file the measured
 * line with the last computed one below it.
 */
#include <numbers>

#include "hxcore/runs/series.h"
#include "hxcore/runs/test_fit.h"

namespace hxcore {
namespace {

using enum TestTask;

constexpr const char* result_file = "TEST.RES";

/// The texts of one run of a point.
struct TestReport {
  // Holds references only, so a report is good for the one pass in which it was made.
  const Cards& cards;
  const ExternalData& r;
  const TestComparison& test;
  int point;

  // Side 2 alone decides for both: if its flow is the unknown, the measured lines show flows in
  // place of mass fluxes.
  bool shows_mass_flux() const { return cards.global.side[side2].FreeT != Free::flow; }
  double flow_figure(int s) const { return shows_mass_flux() ? r.mass_flux[s] : r.first_pass_flow[s]; }

  const char* title() const {
    if (test.is_evaluation)
      return test.heat_task == evaluation ? "   EVALUATION of Pressure Drop\n\n" : "   EVALUATION of Heat Transfer\n\n";
    if (test.pressure_task == correlation) return "   CORRELATION of Pressure Drop\n\n";
    return test.is_correlation ? "   CORRELATION of Heat Transfer\n\n"
                               : "   GENERAL EVALUATION of Pressure Drop and Heat Transfer\n\n";
  }

  // The format must take one integer and twelve floating-point numbers in this order. Side 1's dP
  // column is filled from its `Pin`.
  std::string measured_line(const char* format) const {
    const SideCard &first = cards.global.side[side1], &second = cards.global.side[side2];
    return formatted(format, point, flow_figure(side1), first.Tin, first.Tut, first.Pin, flow_figure(side2), second.Tin,
                     r.duty_quality[side2].in, std::abs(test.measured_superheat), r.duty_quality[side2].out,
                     test.measured_drop, r.duty_saturation_temperature[side2].out, test.reference);
  }

  // The format must have seven conversions, for v[1] to v[7], as v[0] belongs to the common
  // beginning. The word "calc" is as wide as the point number above it, which keeps the columns in
  // line. Side 1's flow is in kg/s here even where the measured line shows a mass flux.
  std::string calc_line(const char* format, const std::array<double, 8>& v) const {
    return formatted("calc %7.4f %5.2f %5.2f %5.1f %6.4f ", r.mass_flow[side1], r.side1.temperature[0],
                     r.side1.temperature[1], r.channel_drop[side1].total, v[0]) +
           formatted(format, v[1], v[2], v[3], v[4], v[5], v[6], v[7]);
  }

  std::string screen_head() const {
    return formatted(
               "\n      |------- Side 1 --------|--------------- Side 2 ------------------|-Tot-|\n"
               "TEST    (G)M   Tin   Tut    dP   (G)M   Tin   Xin  dTsu   Xut    dP  Tsut %s\n"
               "  no    kg/s     C     C   kPa   kg/s     C    -      C    -    kPa     C %s\n",
               test.is_pressure_test ? " Pin " : "  Q/A", test.is_pressure_test ? " Pout" : "kW/m2") +
           measured_line(shows_mass_flux()
                             ? "%4i %7.1f %5.2f %5.2f %5.1f %6.1f %5.1f %5.2f %5.1f %5.2f %5.1f %5.1f %5.2f\n"
                             : "%4i %7.4f %5.2f %5.2f %5.1f %6.4f %5.1f %5.2f %5.1f %5.2f %5.1f %5.1f %5.2f\n");
  }

  std::string screen_line() const {
    // Side 2's ends are picked by the comparison's `in` and `out`, not by a fixed 0 and 1 as for
    // side 1.
    const ExternalData::Ends& e = r.side2;
    return calc_line(
        "%5.1f %5.2f %5.1f %5.2f %5.1f %5.1f %5.2f\n",
        {r.mass_flow[side2], e.saturation_temperature[test.in], e.quality[test.in], std::abs(test.superheat),
         e.quality[test.out], r.total_drop[side2], e.saturation_temperature[test.out], test.computed});
  }

  std::string file_head() const {
    const char* units = "(E610)  Tsin dTappr    C  (Rf)   (C)     C";
    // A later match overrides an earlier one, so a heat transfer correlation gets its own units
    // although it may count as a correlation too. The cases must stay in step with the formats in
    // file_calc_line.
    if (test.is_correlation) units = "  kg/s  ReLO  (FrL) Fi2LO (Rf)   (C)   Xtt";
    if (test.heat_task == correlation) units = "(E610)  ReLO  (FrL) dPdLf (Rf)   (C)     C";
    if (test.is_evaluation && test.fits_restriction) units = "  kg/s  ReE-6 calc  dPch    Rf   dPin  ksi";
    return formatted(
        "%s       |------- Side 1 --------|--------------- Side 2 ------------------|-Tot-|\n"
        "TEST    (G)M   Tin   Tut    dP    G(M)  Tin   Xin  dTsu   Xut dPtot  Tsut  %s\n"
        "  no    kg/s     C     C   kPa %s kW/m2\n",
        title(), test.is_pressure_test ? "Pi/o" : " Q/A", units);
  }

  std::string file_calc_line(const TestFit::Estimates& fit) const {
    const ExternalData::Ends& e = r.side2;
    const ExternalData::CharacteristicNode& node = r.characteristic_node;
    // The first positive estimate in this order is shown, so a post_dryout of 0 and a
    // shear_exponent of 0.42 give 0.42. Only `dryout` can come through negative, hence the
    // std::abs below.
    const double fitted = fit.post_dryout > 0      ? fit.post_dryout
                          : fit.shear_exponent > 0 ? fit.shear_exponent
                                                   : fit.dryout;
    // Three columns show what was fitted in place of a flow, a quality and a pressure drop.
    const double flow = test.heat_task == correlation ? std::abs(fitted) : r.mass_flow[side2];
    // Scaled to be readable: a fouling of 0.00005 is shown as 0.5.
    const double quality = test.heat_task == evaluation ? fit.fouling * 10000 : e.quality[test.out];
    const double drop = test.pressure_task == correlation ? fit.multiplier : r.channel_drop[side2].total;
    const double superheat = std::abs(test.superheat), leaving = e.saturation_temperature[test.out];
    // Comes before the tasks, so an open flow on side 2 has this layout whatever is fitted.
    if (!shows_mass_flux())
      return calc_line(
          "%5.2f %5.2f %5.2f %5.4f %4.1f %5.2f %5.2f\n",
          {flow, e.temperature[test.in], e.quality[test.in], superheat, quality, drop, leaving, test.computed});
    if (test.is_evaluation && test.fits_restriction) {
      const LocalChannel& channel = cards.plate.geometries[0].channel[side1];
      // The channel has Re = m Dh / (mu Afi) and a round hole 4 m / (pi mu d), so flow and
      // viscosity cancel out; `Astryp` enters as d. With Afi / Dh = 0.125, Re = 1000 and d = 0.002
      // this gives about 79600.
      const double hole_reynolds =
          4 * channel.Afi / channel.Dh * node.reynolds / std::numbers::pi / cards.global.side[side1].ports.Astryp;
      return calc_line("%5.2f %5.2f %5.2f %5.2f %5.1f %5.2f %5.2f\n",
                       {flow, hole_reynolds, e.quality[test.in], drop, quality, r.total_drop[side2] - drop,
                        fit.pressure_factor, test.computed});
    }
    if (test.heat_task == correlation)
      return calc_line(
          "%5.0f %5.0f %5.3f %5.4f %4.1f %5.2f %5.2f\n",
          {flow, node.reynolds, node.froude, node.liquid_only_gradient, quality, drop, leaving, test.computed});
    if (test.is_correlation)
      return calc_line("%5.0f %5.0f %5.1f %5.4f %4.1f %5.3f %5.2f\n",
                       {flow_figure(side2), node.reynolds, node.froude, node.phi_lo2, quality, drop, node.martinelli,
                        test.computed});
    const double approach = cards.global.side[side1].Tut - r.duty_saturation_temperature[side2].out;
    // The last column is the ratio of computed to measured here, 0.95 for 9.5 against 10, while
    // the other layouts give the computed value itself.
    return calc_line("%5.2f %5.2f %5.2f %5.4f %4.1f %5.2f %5.3f\n",
                     {flow, e.saturation_temperature[test.in], approach, superheat, quality, drop, leaving,
                      test.computed / test.reference});
  }

  std::string file_lines(const TestFit::Estimates& fit) const {
    return measured_line(shows_mass_flux()
                             ? "%4i %7.1f %5.2f %5.2f %5.1f %6.1f %5.2f %5.2f %5.2f %5.3f %5.1f %5.2f %5.2f\n"
                             : "%4i %7.4f %5.2f %5.2f %5.1f %6.4f %5.2f %5.2f %5.2f %5.4f %4.1f %5.2f %5.2f\n") +
           file_calc_line(fit);
  }
};

std::string iteration_summary(const TestFit& fit) {
  const TestFit::Estimates& e = fit.estimates;
  // post_dryout may be negative, in which case file_calc_line passes over it; here its magnitude
  // is shown.
  return formatted("\n iter = (%2i) C = (%5.1f)  E6 = (%4.2f)  E9 = (%4.2f)  E10 = (%4.2f)  Rf = (%5.2f)\n ",
                   fit.iterations, e.multiplier, std::abs(e.post_dryout), e.pressure_factor, e.dryout,
                   e.fouling * 10000);
}

void TestPreStep(const BySide<CardRecord>& point, GlobalCard& global) {
  for (const int s : both_sides) global.side[s].set_duty(point[s]);
}

bool test_point(const BySide<CardRecord>& point, bool is_first, Cards& cards, ChannelCalculation& calculation,
                Workspace& work) {
  // The fit is made once for each point and carries its estimates and its count from pass to pass.
  for (TestFit fit(cards.global, work.result);;) {
    TestPreStep(point, cards.global);
    if (!calculation.RunCalculation()) return false;
    TestPreStep(point, cards.global);  // the run may have written over what was measured
    // Compares with the measured values, so the cards must have been restored first.
    const TestComparison test(cards.global, work.result);
    const TestReport report{cards, work.result, test, whole(point[side1][0])};
    if (fit.iterations == 0) work.show((is_first ? report.title() : "") + report.screen_head());
    work.show(report.screen_line());
    // May ask for another pass, so the screen line is written before it and the file lines only
    // once it is content.
    const TestFit::Outcome outcome = fit.TestEvaluation(test);
    if (outcome == TestFit::Outcome::again) continue;

    // Written even if the first point has no chance, so that the lines of later points stand below
    // a heading.
    if (is_first) write_file(result_file, report.file_head());
    if (outcome == TestFit::Outcome::no_chance)
      work.show(formatted("\n No chance: iter = (%5i)", fit.iterations));
    else
      append_to_file(result_file, report.file_lines(fit.estimates));
    if (test.is_correlation || test.is_evaluation) work.show(iteration_summary(fit));
    // Comes last, since the file lines and the summary still read the estimates. A point without a
    // chance also answers true, and the series goes on.
    fit.reset(test);
    return true;
  }
}

}  // namespace

bool run_correlation_test(Cards& cards, ChannelCalculation& calculation, Workspace& work) {
  constexpr int numbers_of_a_point = 9;
  const CardFile first("TEST1.DAT"), second("TEST2.DAT");
  const auto count = first.ReadCardLine(count_line);
  // The first file alone gives the number of points, and the second must have a line for each of
  // them.
  if (!count || whole((*count)[0]) < 1) return work.fail(failure::reading_test);
  for (int index = 0; index < whole((*count)[0]); ++index) {
    const auto a = first.ReadCardLine(first_point_line + index), b = second.ReadCardLine(first_point_line + index);
    // Nine numbers are needed from each side, the first of side 1 being the point's number. A
    // missing or short line ends the series, but what earlier points wrote stays.
    if (!a || !b || std::min(a->count, b->count) < numbers_of_a_point) return work.fail(failure::reading_test);
    if (!test_point({*a, *b}, index == 0, cards, calculation, work)) return false;
  }
  return true;
}

}  // namespace hxcore

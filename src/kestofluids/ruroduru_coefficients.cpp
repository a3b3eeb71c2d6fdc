/*
 * Describes a refrigerant's data file as a list of sections, each with a label and pointers to the
 * coefficients it holds. The pointers lead into the caller's record, so one list can serve to fill
 * the record or to read it, and the record must outlive the list. The order of sections and of
 * values within them is the layout itself.
 */
#include "kestofluids/ruroduru_coefficients.h"

#include <span>

namespace kestofluids {
namespace {

std::vector<Real*> each(std::span<Real> values, std::initializer_list<Real*> behind = {}) {
  std::vector<Real*> all;
  for (Real& value : values) all.push_back(&value);
  for (Real* value : behind) all.push_back(value);
  return all;
}

std::vector<FileSection> equation_sections(Group group, RurodUruCoefficients& c) {
  auto& w = c.BWR;
  if (group == Group::hydrocarbon)
    return {{"Benedict-Webb-Rubin equation: R, gamma", {&c.R, &c.gamma}},
            {"B0, A0, C0, b, a, alpha, c", {&w.B0, &w.A0, &w.C0, &w.b, &w.a, &w.alpha, &w.c}}};
  return {{"Martin-Hou equation: R, b", {&c.R, &c.b}},
          {"A1 to A6", each(c.A)},
          {"B1 to B6", each(c.B)},
          {"C1 to C6", each(c.C)},
          {"k, alpha", {&c.k, &c.alpha}}};
}

}  // namespace

LoadedRefrigerant loaded;

std::vector<FileSection> file_layout(Group group, RurodUruCoefficients& c) {
  auto sections = equation_sections(group, c);
  // A blend has two pressure curves where the other groups have one, and a spare section after the
  // liquid density.
  if (group == Group::blend) {
    sections.push_back({"Bubble pressure: A to H", each(c.VPbub)});
    sections.push_back({"Dew pressure: A to H", each(c.VPdew)});
  } else {
    sections.push_back({"Saturation pressure: A to H", each(c.VP)});
  }
  sections.push_back({"Ideal-gas cv: c0 to c9, and its straight line a, b", each(c.CV0, {&c.cv_a, &c.cv_b})});
  sections.push_back({"Liquid density: D1 to D8", each(c.DL)});
  if (group == Group::blend) sections.push_back({"Spare", each(c.spare)});
  sections.push_back({"h0, h1, h2 / s0, s1, cvs / Pc, Tc, vc, M", {&c.h0, &c.h1, &c.h2}});
  // A section without a label continues the one before, whose label names these values after a
  // slash.
  sections.push_back({nullptr, {&c.s0, &c.s1, &c.cvs}});
  sections.push_back({nullptr, {&c.Pc, &c.Tc, &c.vc, &c.M}});
  sections.push_back({"Surface tension: sigma0, n, c1 / polarity", {&c.sigma0, &c.sigma_n, &c.sigma_c1}});
  sections.push_back({nullptr, {&c.polarity}});
  return sections;
}

}  // namespace kestofluids

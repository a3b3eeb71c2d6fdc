#pragma once
#include <optional>
#include <vector>

#include "hxcore/common/basics.h"
#include "hxcore/common/card_file.h"
#include "hxcore/common/error_table.h"

// What the five cards say. Members carry the names of the cards' columns, or name them in their comment.

namespace hxcore {

enum class Mode { performance, sizing, mapping, correlation_test, simulation, rating, other };

/// What the iteration has to find of a side.
enum class Free { outlet = -1, flow = 0, inlet = 1 };

struct PortData {
  double Din, Dut;  // diameters of the inlet and outlet port, m
  double Cin, Cut;  // of their connections
  double fin, fut;  // loss parameters, see `PortFriction`
  double Nin, Nut;  // numbers of ports
  double U;         // 1: both ports at the same end of the pack
  double Astryp;    // area of a restriction, mm²
  double ksi;       // its loss coefficient
};

/// The exponent of the ratio of wall to bulk viscosity as a function of the Reynolds number.
struct WallExponent {
  enum Model { exponential = 1, power = 2, interpolated = 3 };
  double c1, c2, c3;
  int model;
};

struct WallViscosity {
  WallExponent heat, friction;  // FC1 to Ftype, PC1 to Ptype
};

/// f(Pr) = Pr^(A exp(sigma / (Pr + B))) (1 + psi) - psi.
struct PrandtlFactor {
  double A, B, sigma, psi;
};

struct SideCard {
  int Nch;       // channels
  double dPMax;  // kPa; 0: no limit
  Free FreeT;
  bool Sat;         // `Pin` and `Put` are saturation temperatures
  double M;         // kg/s; negative: m³/h
  double Tin, Tut;  // °C
  double Pin, Put;  // bar, or °C
  double Xin, Xut;  // qualities
  double g;         // m/s², positive for upward flow
  PortData ports;
  WallViscosity wall;
  PrandtlFactor prandtl;

  bool evaporates() const { return Xin < Xut; }
  bool condenses() const { return Xin > Xut; }
  /// The limit of the pressure drop in force, kPa.
  double drop_limit() const { return dPMax == 0 ? 1000 : dPMax; }
  /// Takes `M` to `g` from a duty record.
  void set_duty(const CardRecord& record);
};

/// The models are named where they are computed.
struct CorrelationParams {
  double boiling_exponent;       // E1: combines nucleate and convective boiling
  double fixed_enhancement;      // E2; 0: from the two-phase multiplier
  double suppression_model;      // E3
  double slip_model;             // E4
  double multiplier_model;       // E5: a model, or Chisholm's constant itself
  double post_dryout_factor;     // E6; 0: from the Reynolds number
  double condensing_friction;    // E7: factor on the friction of a cooled vapour
  double nucleate_model;         // E8
  double boiling_friction;       // E9: factor on the friction of a boiling fluid
  double dryout_constant;        // E10; negative: the dryout quality itself
  double trace_level;            // E11
  double shear_exponent;         // C1
  double shear_model;            // C2: a model, or the coefficient itself
  double film_model;             // C3: likewise
  double shear_weight;           // C4
  double condensation_exponent;  // C5: combines shear and film part
  double pressure_test;          // C6: what a correlation test does with pressure drops
  double heat_test;              // C7: and with heat transfer
  double end_correction;         // C8: factor on the port losses; negative: its start value
  double limit;                  // C9: of the iterations; 0: their own
  double most_steps;             // C10
  double reynolds_model;         // C11
};

/// GLOBAL.DAT.
struct GlobalCard {
  double dlport;  // exactly -1 or +1 asks for the first or the last channel of the pack
  BySide<SideCard> side;
  double ZO;      // +1 co-current, -1 counter-current
  double Rf;      // fouling, m² K/W
  double Z1;      // -1 turns the march round, unless a side condenses
  double Margin;  // %; ±1: by a rule of thumb; below -99: to be found
  Mode mode;
  int Modules;
  double fkorr;  // 0: from the channel counts
  CorrelationParams params;

  bool counter_current() const { return ZO < 0; }
  /// Where the pairs of the result record hold a side's own inlet and outlet.
  int inlet_place(int of_side) const { return of_side == side2 && counter_current() ? 1 : 0; }
  int outlet_place(int of_side) const { return 1 - inlet_place(of_side); }
};

/// One Reynolds range of a channel: f = CFp / Re^nFp from `ReFp` upwards, Nu = CNu Re^nNu f(Pr) from `ReNu` upwards.
struct SinglePhaseRegion {
  double ReFp, CFp, nFp, ReNu, CNu, nNu;
};

/// From the highest Reynolds range to the lowest.
using RegionTable = std::array<SinglePhaseRegion, 4>;

struct Fins {
  double conductivity, conductivity_slope;  // Cf2, Ff
  double area_ratio;                        // Lf; 0: no fins
  double height;                            // tf, m
  double thickness;                         // the last column, m
};

/// One side of one geometry in LOCAL.DAT.
struct LocalChannel {
  double Dh;             // hydraulic diameter, m
  double Afi;            // cross-section, m²
  double least_nusselt;  // O
  double perimeter;      // Cf1, m
  Fins fins;
  RegionTable regions;
};

/// A stretch of the plate.
struct Geometry {
  double A, L;      // m², m
  double Fa;        // developed over projected area
  double Cw1, Cw2;  // conductivity of the wall at 0 °C and its slope; a negative slope also asks for a coating
  double th;        // wall thickness, m
  int zones;
  BySide<LocalChannel> channel;
};

/// GEO.DAT with LOCAL.DAT.
struct Plate {
  int zones;
  double scale;  // on areas and lengths, and what a sizing varies in place of the channels; 0: none
  std::vector<Geometry> geometries;
};

enum class TableKind { liquid = 1, two_phase = 2, gas = 3, mixture = 4 };

/// FYS1.DAT or FYS2.DAT.
struct FluidCard {
  TableKind kind;
  CardRecord head;
  std::vector<CardRecord> saturation, liquid;
  std::vector<CardRecord> gas;  // above its dew point, at the pressure of the row
};

struct Cards {
  GlobalCard global;
  Plate plate;
  BySide<FluidCard> fluid;
};

/// The five cards as they are written.
struct CardTexts {
  std::string global, local, geo;
  BySide<std::string> fluid;

  bool operator==(const CardTexts&) const = default;
};

/// Those of the current folder.
CardTexts read_card_texts();

/// The first card that is missing, cut off or damaged leaves its error.
std::optional<Cards> ReadCards(const CardTexts& texts, ErrorTable& errors);

}  // namespace hxcore

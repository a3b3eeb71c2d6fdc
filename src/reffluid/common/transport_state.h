#pragma once
#include <span>

#include "reffluid/common/fluid_state.h"

// Coefficients of the transport models, one record per slot. The set-up routines of the models fill them.

namespace reffluid {

/// Hands out the rows of a store in groups, as the records of a section fill them.
template <class Row, std::size_t Size>
class RowGroups {
 public:
  explicit RowGroups(std::array<Row, Size>& rows) : free_(rows) {}
  /// The next `count` rows; none when the store can't hold them.
  std::span<Row> next(Int count) {
    if (count < 0 || std::size_t(count) > free_.size()) {
      overflowed_ = true;
      return {};
    }
    const std::span<Row> group = free_.first(std::size_t(count));
    free_ = free_.subspan(group.size());
    return group;
  }
  bool overflowed() const { return overflowed_; }

 private:
  std::span<Row> free_;
  bool overflowed_ = false;
};

/// Corresponding-states transport: size and energy parameters and three fitted correction functions.
struct CorrespondingStatesTransport {
  static constexpr int max_rows = 10;
  using Row = std::array<double, 4>;
  struct ShapeFactor {
    Int polynomial_terms = 0, extra_terms = 0, spare_terms = 0;
    std::array<Row, max_rows> row{};
  };
  Limits limits;
  Int lj_flag = 0;  // 0 scaled from the reference fluid, 2 by the conformal ratios, else as given
  double lj_sigma = 0, lj_epsk = 0;
  Int internal_energy_terms = 0;
  std::array<Row, max_rows> internal_energy{};
  ShapeFactor viscosity, conductivity;
};
inline Slots<CorrespondingStatesTransport> corresponding_states_transport;

struct CollisionIntegral {
  static constexpr int max_terms = 15;
  Int terms = 0;
  std::array<double, max_terms> a{};
  std::array<Int, max_terms> b{};
};
inline Slots<CollisionIntegral> collision_integral;

struct ViscosityModel {
  static constexpr int max_rows = 40;
  struct Row {
    double c = 0, t = 0, d = 0, e = 0;
    Int l = 0;
  };
  std::array<Row, max_rows> eta_rows{};
  Int n_dilute = 0, n_initial = 0;
  std::array<Int, 6> n_resid{};
  double t_red_dilute = 0, eta_red_dilute = 0;
  double t_red_initial = 0, b_red_initial = 0;
  double t_red_resid = 0, d_red_resid = 0, eta_red_resid = 0;
  double lj_sigma = 0, lj_epsk = 0;
};
inline Slots<ViscosityModel> viscosity_model;

struct ConductivityModel {
  static constexpr int max_rows = 40;
  struct Row {
    double c = 0, t = 0, d = 0, e = 0;
  };
  std::array<Row, max_rows> tcx_rows{};
  Int n_dg_num = 0, n_dg_den = 0, n_bg_num = 0, n_bg_den = 0;
  double t_red_dg = 0, tcx_red_dg = 0;
  double t_red_bg = 0, d_red_bg = 0, tcx_red_bg = 0;
};
inline Slots<ConductivityModel> conductivity_model;

struct CriticalEnhancement {
  static constexpr int max_rows = 40;
  struct Row {
    std::array<double, 5> w{};
    Int flag = 0, ipow_tau = 0, ipow_del = 0;
  };
  Limits limits;
  std::array<Row, max_rows> tkx_rows{};
  Int n_ce_num = 0, n_ce_den = 0, n_ce_exp = 0, n_ce_spare = 0;
  double t_red_ce = 0, d_red_ce = 0, tcx_red_ce = 0;
  double t_red_ce_exp = 0, d_red_ce_exp = 0;
};
inline Slots<CriticalEnhancement> critical_enhancement;

struct SurfaceTension {
  static constexpr int max_terms = 3;
  Int stn_terms = 0;
  std::array<double, max_terms> stn_sigma{}, stn_expo{};
};
inline Slots<SurfaceTension> surface_tension;

}  // namespace reffluid

#pragma once
#include <array>
#include <cmath>

namespace reffluid {

/// The powers of one variable that an equation of state needs, each formed once for a state: an exponent that is the
/// sum of two earlier ones costs a multiplication, any other an exponential.
template <std::size_t Capacity>
class PowerSet {
 public:
  void clear() { count_ = 0; }

  /// Place of `exponent` in the results; exponents closer than 1e-10 share one. Small exponents should come first.
  std::size_t place_of(double exponent) {
    for (std::size_t i = 0; i < count_; ++i) {
      if (std::abs(entries_[i].exponent - exponent) < 1e-10) return i;
    }
    entries_[count_] = entry_for(exponent);
    return count_++;
  }

  void evaluate(double base, std::array<double, Capacity>& powers) const {
    const double logarithm = std::log(base);
    for (std::size_t i = 0; i < count_; ++i) {
      const Entry& entry = entries_[i];
      switch (entry.kind) {
        case Kind::one:
          powers[i] = 1;
          break;
        case Kind::base:
          powers[i] = base;
          break;
        case Kind::product:
          powers[i] = powers[entry.left] * powers[entry.right];
          break;
        case Kind::exponential:
          powers[i] = std::exp(entry.exponent * logarithm);
          break;
      }
    }
  }

 private:
  enum class Kind { one, base, product, exponential };
  struct Entry {
    double exponent = 0;
    Kind kind = Kind::one;
    std::size_t left = 0, right = 0;
  };

  Entry entry_for(double exponent) const {
    if (exponent == 0) return {exponent, Kind::one};
    if (exponent == 1) return {exponent, Kind::base};
    for (std::size_t i = 0; i < count_; ++i) {
      for (std::size_t j = 0; j <= i; ++j) {
        if (entries_[i].exponent + entries_[j].exponent == exponent) return {exponent, Kind::product, i, j};
      }
    }
    return {exponent, Kind::exponential};
  }

  std::size_t count_ = 0;
  std::array<Entry, Capacity> entries_{};
};

}  // namespace reffluid

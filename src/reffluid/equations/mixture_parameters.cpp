/*
 * Fills the table of pair parameters for the components now in `fluid_state` and lets a caller
 * change or query one pair. Loading goes through the mixture file twice over: first for the entry
 * of each pair, which names its model, then for the departure functions, which are handed to pairs
 * by that name. That order is needed, since a function finds its pairs only through the code
 * already stored. A pair without an entry gets estimated parameters. Data are kept for both orders
 * of a pair, so whatever changes one has to change the other.
 */
#include "reffluid/equations/mixture_parameters.h"

#include <cmath>

#include "base/field_reader.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/common/message_text.h"

namespace reffluid {

MixtureParameters mixture_parameters;

namespace {

/// Where the data of a pair came from. Both orders of the components have the same entry.
struct PairOrigin {
  Text<80> source;
  Text<255> note;
};
// Only places with row not above column are used; `origin_of` sorts the two numbers, so (3, 1) and
// (1, 3) both give row 0, column 2.
PairOrigin pair_origin[max_components][max_components];

PairOrigin& origin_of(int i, int j) {
  return pair_origin[std::min(i, j) - 1][std::max(i, j) - 1];
}

// Below HelmholtzSum::max_terms, so a departure function fits into one sum.
constexpr Int most_departure_terms = 15;

/// A kind of departure function as the mixture file describes it.
struct DepartureModel {
  ModelCode code;
  Text<76> description;
  // In the order of the six numbers in `fij`.
  std::array<Text<8>, 6> parameter_names;
};
// Made by `read_departure_functions` and searched by `find_pair_parameters` to describe a pair's
// model.
std::vector<DepartureModel> departure_models;

// For errors that are also to go out as a message; a plain `report.set` only records them.
void announce(ErrorReport& report, Int number, std::string_view message) {
  report.set(number, message);
  offer_message(report);
}

bool is_section_mark(char c) {
  return c == '#' || c == '@';
}

/// Drops the comments behind a section's model line, and the line that ends them.
void skip_comments(FluidFile& file) {
  std::string_view line;
  // The limit of 100 lines keeps a file without an end to its comments from being swallowed whole.
  for (int lines = 0; lines < 100 && file.read_line(line) && line.starts_with('?'); ++lines) {
  }
}

/// The three data lines of a pair: model, and six numbers in columns of 12 from 31 on.
struct PairLine {
  Text<12> first, second;
  ModelCode code;
  std::array<double, 6> number{};
  // False as soon as one number cannot be read; that number then counts as 0, so check this before
  // using any.
  bool valid = true;

  explicit PairLine(std::string_view line) {
    const Text<102> text(line);
    first = text.characters(1, 12);
    second = text.characters(14, 25);
    code = text.characters(27, 29);
    for (int i = 0; i < 6; ++i) {
      // Fields run from 31-42 for the first number to 91-102 for the sixth, hence the text of 102
      // characters.
      const auto value = base::read_fixed_field<Double>(text.characters(31 + 12 * i, 42 + 12 * i));
      valid = valid && value;
      number[std::size_t(i)] = value.value_or(0);
    }
  }
};

/// Coefficients of a critical line for both orders of the pair: a constant, then powers 1 to 5 of the fraction of the
/// first component, which is the second one of the other order.
void store_critical_line(const PairLine& line, std::string_view polynomial, std::array<double, 11>& in_order,
                         std::array<double, 11>& reversed) {
  // With another code both arrays stay as they are; `read_pair` has set them to 0 before.
  if (line.code != polynomial) return;
  in_order[0] = reversed[0] = line.number[0];
  // `critical_excess` takes places 1 to 5 with its first fraction and 6 to 10 with its second. So
  // the number for power 2 goes to place 2 in the listed order and to place 7 in the other, and
  // both orders give the same value.
  for (std::size_t i = 1; i <= 5; ++i) in_order[i] = reversed[i + 5] = line.number[i];
}

/// Reads one pair i < j. Reports 0, -117 not in the file, -114 to -116 to be estimated, 118 file damaged.
void read_pair(FluidFile& file, int i, int j, ErrorReport& report) {  // RDBNC
  report.clear();
  PairParameters& pair = mixture_parameters.pair(i, j);
  PairParameters& reversed = mixture_parameters.pair(j, i);
  for (PairParameters* of : {&pair, &reversed}) of->tc_coef = of->vc_coef = {};

  const auto damaged = [&] { announce(report, 118, "[RDBNC error 118] error in reading mixture file in RDBNC"); };
  const CasNumber cas_i = fluid_state.fluid[i].cas_no, cas_j = fluid_state.fluid[j].cas_no;
  ModelCode section;
  std::string_view line;
  // The same open file serves one pair after another, and the entry may stand before the place
  // where the last search stopped.
  file.rewind();
  while (file.read_line(line)) {
    const Text<4> mark(line);
    const std::string_view key = mark.characters(2, 4);
    if (mark[0] == '@' && (key == "END" || key == "end")) {
      return announce(report, -117, " RDBNC--binary pair not found (end of file)");
    }
    if (is_section_mark(mark[0])) {
      // The line behind a section mark names the section's model. It is remembered since a later
      // mark may begin a section of another kind.
      section = file.read_text<3>();
      skip_comments(file);
    }
    if (key != "BNC" || !is(section, "BNC")) continue;

    // Each entry: description, a line for the eye, parameters, critical temperature, critical volume, another line.
    while (file.read_line(line) && line.starts_with('?')) {
      const Text<255> note(line.substr(1));
      std::string_view lines[5];
      // Places 1, 2 and 3 are the data lines; 0 and 4 are the lines for the eye, read only to get
      // past them.
      for (std::string_view& each : lines) {
        if (!file.read_line(each)) return damaged();
      }
      const PairLine parameters(lines[1]), temperature(lines[2]), volume(lines[3]);
      // Checked before the pair is compared, so a damaged entry of another pair also ends the
      // search.
      if (!parameters.valid || !temperature.valid || !volume.valid) return damaged();
      // The file lists a pair in one order only, which need not be the order of the components
      // here.
      const bool in_order = parameters.first == cas_i && parameters.second == cas_j;
      if (!in_order && !(parameters.first == cas_j && parameters.second == cas_i)) continue;

      PairParameters& as_listed = in_order ? pair : reversed;
      PairParameters& other = in_order ? reversed : pair;
      origin_of(i, j).note = note;
      as_listed.pair_model = other.pair_model = parameters.code;
      as_listed.fij = other.fij = parameters.number;
      // In general models these two are exponents, the first for component i and the second for j,
      // so they trade places with the components. In "TR1" the same places hold parameters that
      // belong to no single component.
      if (other.general()) std::swap(other.fij[3], other.fij[4]);
      as_listed.tc_model = other.tc_model = temperature.code;
      as_listed.vc_model = other.vc_model = volume.code;
      store_critical_line(temperature, "TC1", as_listed.tc_coef, other.tc_coef);
      store_critical_line(volume, "VC1", as_listed.vc_coef, other.vc_coef);
      const bool estimate_t = is(temperature.code, "EST"), estimate_v = is(volume.code, "EST");
      report.number = estimate_t && estimate_v ? -116 : estimate_v ? -115 : estimate_t ? -114 : 0;
      return;
    }
  }
  // Reached when the lines run out before the end mark, so a file cut short is told apart from a
  // pair that is not listed.
  damaged();
}

/// Only ammonia and water have exponentials, behind their first term.
std::shared_ptr<DepartureFunction> departure_function(const ModelCode& model, std::vector<HelmholtzTerm> terms) {
  const bool ammonia_water = is(model, "TR1");
  for (std::size_t i = 0; i < terms.size(); ++i) {
    // With l = 0 the sum leaves the exponential out.
    if (!ammonia_water || i == 0) terms[i].l = 0;
  }
  const auto part = [&](std::size_t first, std::size_t last) {
    // Bounds are cut to the number of terms, so a short list gives short or empty parts instead of
    // running past the end.
    const auto at = [&](std::size_t i) { return terms.begin() + std::ptrdiff_t(std::min(i, terms.size())); };
    return HelmholtzSum({at(first), at(last)});
  };
  // One sum holds everything; the other two stay empty.
  if (!ammonia_water) return std::make_shared<DepartureFunction>(DepartureFunction{part(0, terms.size()), {}, {}});
  // Terms 0 to 5, 6 to 12 and 13 are the parts that `ammonia_water_departure` multiplies by 1, x
  // and x². The split goes by position alone, so the order in the file matters.
  return std::make_shared<DepartureFunction>(DepartureFunction{part(0, 6), part(6, 13), part(13, 14)});
}

/// Departure functions by the code of their model. `only` limits the search to one code; without it the list of known
/// models is made anew. `take` gets each function that fits.
template <class Take>
void read_departure_functions(FluidFile& file, const ModelCode* only, ErrorReport& report, Take take) {  // RDMIX
  const auto damaged = [&] { announce(report, 118, "[RDMIX error 118] error in reading mixture file in RDMIX"); };
  if (!only) departure_models.clear();
  std::string_view line;
  file.rewind();
  while (file.read_line(line)) {
    const Text<4> mark(line);
    const std::string_view key = mark.characters(2, 4);
    // The only regular way out. With `only` the search also runs on to this mark, so if a code
    // occurs twice the later function wins.
    if (key == "END") return;
    if (key != "MXM" || !is_section_mark(mark[0])) continue;

    DepartureModel model;
    const Text<79> model_line = file.read_text<79>();
    model.code = model_line.characters(1, 3);
    model.description = model_line.characters(4, 79);
    skip_comments(file);
    const Text<53> names = file.read_text<53>();
    // Six names of 8 characters with one column between them: 1-8, 10-17 and so on to 46-53.
    for (int i = 0; i < 6; ++i) model.parameter_names[std::size_t(i)] = names.characters(1 + 9 * i, 8 + 9 * i);
    // These six numbers are read only to reach the counts behind them.
    std::array<double, 6> unused;
    file.read_all(unused);
    Int terms = 0, reals = 0, with_exponent = 0;
    file.read(terms, reals, with_exponent);
    // The limit on `reals` also keeps the span below within its four numbers.
    if (file.failed() || terms < 0 || terms > most_departure_terms || reals < 1 || reals > 3) return damaged();
    std::vector<HelmholtzTerm> term(static_cast<std::size_t>(terms));
    for (auto& [a, t, d, l, gamma] : term) {
      std::array<double, 4> number{};
      // One line per term: with 3 reals and an exponent it holds a, t, d and l, with 2 reals a, t
      // and l. Missing exponents of τ or δ become 0.
      file.read_all(std::span(number).first(std::size_t(reals) + (with_exponent > 0)));
      a = number[0];
      t = reals > 1 ? number[1] : 0;
      d = reals > 2 ? number[2] : 0;
      if (with_exponent > 0) l = int(number[std::size_t(reals)]);
    }
    if (file.failed()) return damaged();

    // Tested only here because the terms of an unwanted model still had to be read to get past
    // them.
    if (only && model.code != *only) continue;
    // Replaces the old description. Left in place it would be found first by
    // `find_pair_parameters`.
    if (only) std::erase_if(departure_models, [&](const DepartureModel& known) { return known.code == *only; });
    departure_models.push_back(model);
    take(model.code, departure_function(model.code, std::move(term)));
  }
  damaged();
}

/// Mixing rule of a pair without data, from critical constants, dipole moments and acentric factors.
void estimate_mixing_rule(int i, int j, ErrorReport& report) {  // ESTBNC
  const Fluid &first = fluid_state.fluid[i], &second = fluid_state.fluid[j];
  const auto size = [](const Fluid& fluid) { return fluid.t_crit / (fluid.p_crit * fluid.acentric); };
  const bool alike = std::abs(first.dipole - second.dipole) < 1e-5;
  // The choice rests on properties of the fluids, not on their order, so a pair listed either way
  // gets the same estimate. With unequal dipole moments the less polar one goes on top, otherwise
  // the one with the larger `size`.
  const bool first_on_top = alike ? size(first) > size(second) : first.dipole < second.dipole;
  const Fluid &n = first_on_top ? first : second, &d = first_on_top ? second : first;

  const double t = n.t_crit / d.t_crit;
  // The exponent is the ratio of the two `size` values. For two fluids with equal constants both
  // ratios are 1 and zeta = 40.4 - 25.03 · 2 = -9.66.
  double zeta = (40.4 - 25.03 * std::exp2(t / ((n.p_crit / d.p_crit) * (n.acentric / d.acentric)))) / t;
  if (!std::isfinite(zeta)) zeta = 0;  // an acentric factor of 0 tells nothing
  for (PairParameters* pair : {&mixture_parameters.pair(i, j), &mixture_parameters.pair(j, i)}) {
    pair->pair_model = "LJ1";
    // Zeta is the excess temperature itself, with no excess volume and a departure weight of 0. At
    // equal fractions -9.66 shifts the reducing temperature by -9.66 · 0.25 = -2.415. Both
    // exponents are 1, so the numbers suit either order.
    pair->fij = {zeta, 0, 0, 1, 1, 0};
  }
  static constexpr char note[] =
      "No mixture data are available for this binary pair. The mixing parameters have been estimated.";
  origin_of(i, j).note = std::string_view(note, sizeof note);  // with its NUL
  announce(report, -117,
           "[SETUP warning 117] No mixture data are available for one or more binary pairs in the specified mixture. "
           "The mixing parameters have been estimated.");
}

/// Critical lines without an excess: linear between the components.
void estimate_critical_temperatures(int i, int j) {  // ESTTC
  for (PairParameters* pair : {&mixture_parameters.pair(i, j), &mixture_parameters.pair(j, i)}) {
    // The code is set along with the zeros because `estimate_critical_point` reports an error for
    // any other.
    pair->tc_model = "TC1";
    pair->tc_coef = {};
  }
}
void estimate_critical_volumes(int i, int j) {  // ESTVC
  for (PairParameters* pair : {&mixture_parameters.pair(i, j), &mixture_parameters.pair(j, i)}) {
    pair->vc_model = "VC1";
    pair->vc_coef = {};
  }
}

/// "TR1" is the equation of ammonia and water: it needs just these two.
void check_ammonia_water(ErrorReport& report) {
  // Reset first, so a mixture without this model never keeps the flag of an earlier one.
  mixture_parameters.tr1_water_first = false;
  if (!is(mixture_parameters.pair(1, 2).pair_model, "TR1")) return;
  if (fluid_state.ncomp != 2) {
    return announce(report, 107,
                    "[SETMHX error 107]--wrong number of components; model TRx valid for binary mixtures only");
  }
  const CasNumber &first = fluid_state.fluid[1].cas_no, &second = fluid_state.fluid[2].cas_no;
  // Decides which component `ammonia` in the mixture equation picks, and so whose fraction enters
  // the formulas.
  mixture_parameters.tr1_water_first = first != "7664-41-7";
  if ((first == "7664-41-7" && second == "7732-18-5") || (first == "7732-18-5" && second == "7664-41-7")) return;
  announce(report, 106, "[SETMHX error 106]--wrong components; model TR1 valid for ammonia + water only");
}

template <class Visit>
void for_each_pair(Visit visit) {
  // Visits each pair once with i < j: for three components (1, 2), (1, 3) and (2, 3). Visitors
  // that write have to serve the reversed order themselves.
  for (int i = 1; i < fluid_state.ncomp; ++i) {
    for (int j = i + 1; j <= fluid_state.ncomp; ++j) visit(i, j);
  }
}

}  // namespace

void load_mixture_parameters(const std::string& mixture_file, ErrorReport& report) {
  report.clear();
  // Cleared before anything can fail, so after an error no parameters of the previous mixture
  // remain.
  mixture_parameters = {};
  for (int i = 1; i <= fluid_state.ncomp; ++i) {
    PairParameters& itself = mixture_parameters.pair(i, i);
    itself.pair_model = itself.tc_model = itself.vc_model = "i=j";
  }
  if (mixture_file.starts_with("BDATA") || mixture_file.starts_with("bdata")) {
    return announce(report, 1, " SETHMX ERROR--block data option not available");
  }
  std::optional<std::string> text = open_fluid_file(mixture_file);
  if (!text) return announce(report, 111, " SETHMX ERROR in opening mixture file");
  FluidFile file(std::move(*text));
  // The file begins with the code of the mixture model it was made for.
  if (file.read_text<3>() != fluid_state.eos_mix_model) {
    return announce(report, 1, " SETHMX ERROR--mixture file does not match model");
  }

  for_each_pair([&](int i, int j) {
    origin_of(i, j) = {mixture_file, ""};
    ErrorReport found;
    read_pair(file, i, j, found);
    if (found.number == 0) return;
    estimate_mixing_rule(i, j, report);
    estimate_critical_temperatures(i, j);
    estimate_critical_volumes(i, j);
    origin_of(i, j).source = "estimated by ESTBNC";
  });
  // Runs after the pairs so that estimated ones, now "LJ1", are served too. Pairs with the same
  // code share one function object and with it the state it keeps: at one τ and δ the sum is
  // worked out for the first of them and reused for the others.
  read_departure_functions(
      file, nullptr, report, [](const ModelCode& code, const std::shared_ptr<DepartureFunction>& function) {
        for_each_pair([&](int i, int j) {
          PairParameters &pair = mixture_parameters.pair(i, j), &reversed = mixture_parameters.pair(j, i);
          if (pair.pair_model == code) pair.departure = reversed.departure = function;
        });
      });
  check_ammonia_water(report);

  bool complete = true;
  // Estimated pairs count as well: they need a function of their code in the file even though its
  // weight is 0.
  for_each_pair([&](int i, int j) { complete = complete && mixture_parameters.pair(i, j).departure; });
  if (!complete) announce(report, -117, " SETHMX ERROR--mixing term not found for one or more binary pair(s)");
}

void set_pair_parameters(int icomp, int jcomp, const ModelCode& model, const std::array<double, 6>& fij,
                         std::string& mixture_file, ErrorReport& report) {
  report.clear();
  // Set before the arguments are checked, so it stays set when the call is refused.
  fluid_state.mixing_changed = true;
  if (is(model, "RST") || is(model, "rst")) {
    // Restoring reads the whole table again, so changes to other pairs are undone too. The
    // caller's file name is replaced by the one that was loaded.
    mixture_file = fluid_state.mix_file;
    load_mixture_parameters(mixture_file, report);
    for_each_pair([&](int i, int j) { origin_of(i, j).source = mixture_file; });
    return;
  }
  if (icomp < 1 || jcomp < 1 || icomp > fluid_state.ncomp || jcomp > fluid_state.ncomp) {
    return report.set(-113, "[SETKTV warning -113] i > ncomp and/or j > ncomp");
  }
  if (icomp == jcomp) {
    return report.set(-113, "[SETKTV warning -113] binary parameters for i = j cannot be changed.");
  }

  PairParameters &pair = mixture_parameters.pair(icomp, jcomp), &reversed = mixture_parameters.pair(jcomp, icomp);
  pair.fij = reversed.fij = fij;
  origin_of(icomp, jcomp).note =
      join({"The binary parameter(s) for (", fluid_state.fluid[icomp].short_name.padded(), "+",
            fluid_state.fluid[jcomp].short_name.padded(), ") have been modified from their original values."});
  // With the same model the departure function stays valid and no file is needed.
  if (pair.pair_model == model) return;

  // Another model needs its own departure function; that of the old one must not stay.
  pair.pair_model = reversed.pair_model = model;
  pair.departure = reversed.departure = nullptr;
  std::optional<std::string> text = open_fluid_file(mixture_file);
  // From here on a failure leaves the pair with the new model and numbers but no departure
  // function, which the mixture equation treats as no departure.
  if (!text) {
    return announce(report, 111,
                    join({"[SETKTV error 111] error in opening mixture file; filename = (",
                          Text<80>(mixture_file).padded(), ")."}));
  }
  FluidFile file(std::move(*text));
  if (file.read_text<3>() != fluid_state.eos_mix_model) {
    return announce(report, 112, "[SETKTV error 112] mixture file of wrong type");
  }
  origin_of(icomp, jcomp).source = mixture_file;
  // Reads just this model and leaves the descriptions of the others in the list.
  read_departure_functions(file, &model, report,
                           [&](const ModelCode&, const std::shared_ptr<DepartureFunction>& function) {
                             pair.departure = reversed.departure = function;
                           });
  // An error already reported by the reading is kept; this one is only for a file that was read to
  // its end without the model.
  if (!pair.departure && report.number == 0) {
    announce(report, -117, " SETKTV ERROR--mixing term not found for this binary pair");
  }
}

void find_pair_parameters(int icomp, int jcomp, PairReport& pair) {
  // `pair` is left untouched for numbers out of range.
  if (icomp < 1 || jcomp < 1 || icomp > fluid_state.ncomp || jcomp > fluid_state.ncomp) return;
  const PairParameters& parameters = mixture_parameters.pair(icomp, jcomp);
  // Given even when no description is found below, unlike the remaining fields.
  pair.pair_model = parameters.pair_model;
  for (const DepartureModel& model : departure_models) {
    if (model.code != parameters.pair_model) continue;
    // Every text ends with a NUL character within its field.
    pair.fij = parameters.fij;
    pair.source = origin_of(icomp, jcomp).source;
    pair.parameter_names = model.parameter_names;
    pair.note = join({origin_of(icomp, jcomp).note.characters(1, 251), {"", 1}});
    pair.description = join({model.code.padded(), model.description.padded(), {"", 1}});
    return;
  }
  // A local report: the message is offered, but the caller gets no error number.
  ErrorReport report;
  announce(
      report, -117,
      join({"[GETKTV error 117] mixing rule not found for components", whole(icomp, 3), " +", whole(jcomp, 3), "."}));
}

}  // namespace reffluid

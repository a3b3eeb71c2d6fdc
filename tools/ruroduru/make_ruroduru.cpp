/*
 * Takes the refrigerants in index order, has the coefficients of each fitted from its source fluid
 * and writes its data file at once. The transport rows gather in a string meanwhile, and the
 * header is written after the last refrigerant has succeeded. A correlation comes from the table
 * where its coefficients are given, or else from a fit. Failures travel as exceptions to main,
 * which reports them with the refrigerant's name.
 */
#include <fstream>
#include <iomanip>
#include <iostream>
#include <sstream>
#include <stdexcept>

#include "ruroduru/fits.h"

// make_ruroduru CATALOGUE DATA GENERATED: writes the 35 refrigerant files into the data folder and the transport
// correlations into a header, from ruroduru.txt and the reference fluids of the catalogue.

using namespace kestofluids;

namespace {

using Form = TransportCorrelation::Form;
// Indexed by the number of the form and written into the header as enumerator names, so the order
// must be that of the enum.
constexpr const char* form_names[] = {"celsius", "kelvin", "exponential", "root"};
// Indexed by transport::Property. The same words select the "given" rows of the table.
constexpr const char* property_names[transport::property_count] = {
    "liquid_cp",           "liquid_viscosity", "gas_viscosity",      "vapour_viscosity",
    "liquid_conductivity", "gas_conductivity", "vapour_conductivity"};

void write_file(const std::string& path, const std::string& text) {
  std::ofstream file(path);
  // The flush is part of the test, so that a full disk is noticed here and not lost when the file
  // closes. A file that didn't open fails here too.
  if (!(file << text << std::flush)) throw std::runtime_error("can't write " + path);
}

std::string data_file(const std::string& first_line, Group group, RurodUruCoefficients coefficients) {
  std::ostringstream text;
  text << first_line << '\n' << std::scientific << std::setprecision(8);
  for (const FileSection& section : file_layout(group, coefficients)) {
    if (section.heading) text << section.heading << '\n';
    // Eight decimals take 14 characters with a two-digit exponent, or 15 with a minus, so a width
    // of 16 keeps neighbours apart.
    for (const Real* value : section.values) text << std::setw(16) << *value;
    text << '\n';
  }
  return text.str();
}

/// A form as the table writes it: "E2", "C3(t)", "C3(T)-0.71422/T". Answers its degree.
int read_form(std::string_view text, TransportCorrelation& correlation) {
  // The second character is the degree, 1 to 4. A first letter other than E or R is read as a
  // plain polynomial.
  if (text.size() < 2 || text[1] < '1' || text[1] > '4') throw std::runtime_error("no form: " + std::string(text));
  const std::string_view rest = text.substr(2);
  if (text[0] == 'E')
    correlation.form = Form::exponential;
  else if (text[0] == 'R')
    correlation.form = Form::root;
  else
    correlation.form = rest == "(t)" ? Form::celsius : Form::kelvin;
  // Skips "(T)" and keeps the sign: "(T)-0.71422/T" leaves "-0.71422/T", where stod stops at the
  // slash and gives -0.71422.
  if (rest.ends_with("/T")) correlation.q = std::stod(std::string(rest.substr(3)));
  return text[1] - '0';
}

TransportCorrelation correlation_of(const base::Table& table, std::string_view name, const SourceFluid& fluid,
                                    transport::Property property) {
  const base::TableRow* forms = find_row(table, "forms", name);
  if (!forms) throw std::runtime_error("no forms of the transport correlations");
  TransportCorrelation correlation;
  // The columns of a "forms" row follow the order of the properties, from column 2.
  const int degree = read_form(forms->text(2 + property), correlation);
  for (const base::TableRow& row : table.rows) {
    if (row.kind() != "given" || row.text(1) != name || row.text(2) != property_names[property]) continue;
    // A polynomial has one coefficient more than its degree: degree 3 reads columns 3 to 6. The
    // first matching row wins.
    for (int i = 0; i <= degree; ++i) correlation.c[std::size_t(i)] = row.real(3 + i);
    return correlation;
  }
  // The form and q must be set by now, since the fit transforms its values by them.
  fit_transport(fluid, property, degree, correlation);
  return correlation;
}

std::string transport_rows(const base::Table& table, std::string_view name, const SourceFluid& fluid) {
  std::ostringstream text;
  text << std::setprecision(12) << "  {{  // " << name << '\n';
  for (int property = 0; property < transport::property_count; ++property) {
    const auto correlation = correlation_of(table, name, fluid, transport::Property(property));
    text << "    {TransportCorrelation::Form::" << form_names[int(correlation.form)] << ", " << correlation.q << ", {";
    for (const double c : correlation.c) text << c << ", ";
    text << "}},\n";
  }
  return text.str() + "  }},\n";
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 4) {
    std::cerr << "usage: make_ruroduru CATALOGUE DATA GENERATED\n";
    return 2;
  }
  const std::string catalogue = arguments[1], data = arguments[2], generated = arguments[3];
  const base::Table table = base::read_table(catalogue + "/ruroduru.txt");
  // Declared outside the try so that the message can say which refrigerant failed.
  std::string name, rows;
  try {
    for (Int index = 1; index <= refrigerant_count && table.error().empty(); ++index) {
      name = refrigerant_names[std::size_t(index - 1)];
      const SourceFluid fluid(table, name, catalogue + "/fluids/");
      RurodUruCoefficients coefficients = fit_coefficients(fluid, group_of(index));
      coefficients.polarity = find_row(table, "polar", name) ? 1 : 0;
      write_file(data + "/" + name + ".DAT", data_file(name + ", " + fluid.origin, group_of(index), coefficients));
      rows += transport_rows(table, name, fluid);
    }
    // An error in the table ends the loop quietly. It becomes an exception here, before the header
    // is written from incomplete rows.
    if (!table.error().empty()) throw std::runtime_error(table.error());
    write_file(generated + "/ruroduru_transport_tables.h",
               "// Made by tools/ruroduru from catalogue/ruroduru.txt.\n#pragma once\n"
               "#include \"kestofluids/transport_correlation.h\"\n\nnamespace kestofluids {\n"
               "constexpr TransportCorrelations transport_tables[] = {\n" +
                   rows + "};\n}  // namespace kestofluids\n");
  } catch (const std::exception& failure) {
    std::cerr << "ruroduru.txt, " << name << ": " << failure.what() << '\n';
    return 1;
  }
}

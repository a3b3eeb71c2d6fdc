#pragma once
#include <string>

#include "records/order_input.h"
#include "records/poller_state.h"

namespace order {

// The three files of the order catalogue. Records count from 1; record 1 of index and items is their header.

constexpr std::string_view item_file = "ZEvo.dat", index_file = "osinx.dat", motor_file = "OSysimot.dat";
constexpr Int item_record_length = 7000;

inline std::string catalogue_path(std::string_view file) {
  return records::poller_state.data_path.str().append("orderdata\\").append(file);
}

#pragma pack(push, 1)
struct IndexRecord {
  Int number = 0;  // of the item's record; header: of index records
  Int unused = 0;
  Text<20> key;  // header: version of the price list
  Text<2> pad;
};
#pragma pack(pop)
static_assert(sizeof(IndexRecord) == 30);

struct MotorRecord {
  Int item = 0;   // its record in the item file
  Int power = 0;  // kW
  Int poles = 0;
  Int unused = 0;
  Text<20> code_number;
  Text<6> enclosure, mounting;
  Text<10> supply;
  Text<15> maker;
  Text<4> exclusion_mark;
  Text<923> rest;
};
static_assert(sizeof(MotorRecord) == 1000);

/// `OrderItem::kind`
namespace item_kind {
constexpr Int goods = 1, unlisted_document = 5, document = 10;
}

/// Makers of motors by their code, from 1.
constexpr std::string_view motor_makers[] = {"Schorch", "Leroy", "ABB"};
constexpr Int high_voltage_maker = 5;  // the first one, for 6 kV

}  // namespace order

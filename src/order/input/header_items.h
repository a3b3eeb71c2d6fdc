#pragma once
#include "records/order_input.h"
#include "records/stage.h"

namespace order {

// The 50 items of `tec-selection` are how a job sends, and an export writes, the choices of a unit.

/// Numbers of the items that mean something here.
namespace header_item {
constexpr Int manual_language = 2, capacity_control = 7, last_with_selection = 10, manual_binding = 11,
              number_of_units = 12, approval = 13, volume_control = 14, oil_separator = 15, top_cooling = 16,
              oil_cooling = 17, unit = 18, program_version = 19, price_list_version = 20, free_item = 50;
}

/// Whether the item chooses by its selection number. The number of any other means nothing here.
bool is_chosen_by_number(Int item);

/// The text that the order keeps of an item; blank for items without one.
std::string_view chosen_text(Int item, records::Stage stage);

/// The extra value of the item `manual_language`.
Int& manual_copies(records::Stage stage);

/// Makes the header items that the job sent the order's own values. Called once, when the job is read.
void copy_header_items();
constexpr auto QH1741 = copy_header_items;

/// The other way: names the items of the stage's unit and fills them from the order's values. What the order has no
/// place for stays as the job sent it: the last item, and the first unit's `number_of_units`.
void export_header_items(records::Stage stage);
constexpr auto QH1844 = export_header_items;

}  // namespace order

#include "records/messages.h"

#include <gtest/gtest.h>

#include "records/instances.h"
#include "records/message_texts.h"

TEST(JudgedMessages, show_the_value_of_the_last_pass) {
  records::reset_records();
  const records::Messages messages{records::message_slot::high_stage};
  for (const Real limit : {3000.0f, 3600.0f}) messages.raise_if(true, records::message::stage::speed_too_high, limit);
  Text<128> text;
  EXPECT_EQ(records::find_message_text(messages.slot, Int(records::message::stage::speed_too_high.kind),
                                       records::message::stage::speed_too_high.number, text),
            0);
  EXPECT_NE(text.str().find("3600"), std::string::npos) << text.str();
}

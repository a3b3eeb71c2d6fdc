/*
 * Sends data between two processes by a window title. The parent takes the title and receives,
 * while a forked child sends two pieces and reports through its exit code.
 */
#include "platform/peers.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/events.h"
#include "platform/windows.h"

using namespace platform;

TEST(Peers, send_data_by_the_title_of_a_window) {
  initialise_windows(true);
  clear_events();
  EXPECT_FALSE(peer_exists("Compressor Message Receiver"));
  EXPECT_EQ(send_to_peer("Compressor Message Receiver", {2, "\x03"}), 1);
  ASSERT_EQ(receive_as("Compressor Message Receiver"), 0);
  const pid_t client = fork();
  if (client == 0) {
    // The length is given because the data contains zero bytes, at which a plain literal would
    // end.
    const Status first = send_to_peer("Compressor Message Receiver", {4, std::string("\3\0\1\0\0", 5)});
    const Status second = send_to_peer("Compressor Message Receiver", {1, ""});
    // Gives 0 only if both sends succeeded and the title, still held by the parent, was refused.
    _exit(first + second + (receive_as("Compressor Message Receiver") == 1 ? 0 : 9));
  }
  auto message = wait_for_message();
  EXPECT_EQ(message.kind, MessageKind::peer_data);
  EXPECT_EQ(message.value, 4);
  const auto data = fetch_peer_data();
  EXPECT_EQ(data.kind, 4);
  EXPECT_EQ(data.bytes, std::string("\3\0\1\0\0", 5));
  EXPECT_EQ(wait_for_message().value, 1);
  EXPECT_EQ(fetch_peer_data().bytes, "");
  int result = -1;
  waitpid(client, &result, 0);
  EXPECT_EQ(result, 0);
  EXPECT_EQ(receive_as("..\\other"), 1) << "a title is no path";
  // Taking a new title gives up the old one.
  EXPECT_EQ(receive_as("jkbridge"), 0);
  EXPECT_FALSE(peer_exists("Compressor Message Receiver"));
  EXPECT_EQ(receive_as(""), 0);
}

#pragma once
#include <algorithm>
#include <compare>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

// The vocabulary of the whole system: the value types that records, files and exported routines are made of.

using Real = float;  // 32-bit, as records and files store it
using Int = std::int32_t;
using Double = double;

/// Answer of a routine that can fail: 0 is success, small positive numbers name the failure (see each header).
using Status = Int;

/// A switch of four bytes as files store it: true is written as -1, and bit 0 decides when it is read.
struct Logical {
  Int word = 0;
  constexpr Logical() = default;
  constexpr Logical(bool on) : word(on ? -1 : 0) {}
  constexpr operator bool() const { return (word & 1) != 0; }
};

/// `text` without its trailing blanks.
constexpr std::string_view without_padding(std::string_view text) {
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  return text;
}

/// Writes `text`, cut or padded with blanks, over the characters `first` to `last` of a text of `width` bytes, counted
/// from 1. What lies outside of it is left out.
constexpr void put_characters(char* bytes, int width, int first, int last, std::string_view text) {
  for (int i = std::max(first, 1); i <= std::min(last, width); ++i) {
    const auto from = std::size_t(i - first);
    bytes[i - 1] = from < text.size() ? text[from] : ' ';
  }
}

/// A text of N bytes padded with blanks, without a closing NUL. Bytes are code-page bytes and pass through unchanged.
/// It converts to and from `std::string_view` (longer texts are cut) and compares without its padding.
template <int N>
struct Text {
  char bytes[N];

  // Not constexpr on purpose: the large records are filled with blanks at start instead of standing in the program
  // file.
  Text() { std::memset(bytes, ' ', N); }
  constexpr Text(std::string_view text) : bytes{} { assign(text); }
  constexpr Text(const char* text) : Text(std::string_view(text)) {}
  Text(const std::string& text) : Text(std::string_view(text)) {}

  constexpr void assign(std::string_view text) {
    const auto used = std::min<std::size_t>(text.size(), N);
    std::copy_n(text.data(), used, bytes);
    for (std::size_t i = used; i < N; ++i) bytes[i] = ' ';
  }

  static constexpr int width() { return N; }
  /// The text without its padding.
  constexpr std::string_view view() const { return without_padding(padded()); }
  constexpr operator std::string_view() const { return view(); }
  /// All N bytes.
  constexpr std::string_view padded() const { return {bytes, N}; }
  std::string str() const { return std::string(view()); }
  constexpr bool blank() const { return view().empty(); }

  /// Characters `first` to `last` with their blanks. They count from 1, as in the descriptions of model codes.
  constexpr std::string_view characters(int first, int last) const {
    return {bytes + first - 1, std::size_t(last - first + 1)};
  }
  /// Writes `text`, cut or padded, over these characters.
  constexpr void put_characters(int first, int last, std::string_view text) {
    ::put_characters(bytes, N, first, last, text);
  }
  constexpr char& operator[](int index) { return bytes[index]; }
  constexpr char operator[](int index) const { return bytes[index]; }

  friend constexpr bool operator==(const Text& a, const Text& b) { return a.view() == b.view(); }
  friend constexpr bool operator==(const Text& a, std::string_view b) { return a.view() == without_padding(b); }
  friend constexpr bool operator==(const Text& a, const char* b) { return a == std::string_view(b); }
  template <int M>
  requires(M != N) friend constexpr bool operator==(const Text& a, const Text<M>& b) { return a.view() == b.view(); }
};

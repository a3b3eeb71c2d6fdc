/*
 * Lets a host build HTML pages through plain calls, each page living between calls under a number
 * that the host picks. The page calls go through with_page, which finds or creates the page, runs
 * one operation on it and hands back its status. Incoming texts lose their padding in given, and
 * outgoing ones are cut or padded to the host's room. Pages stay in one shared map until the DONE
 * call removes them. Two further calls need no handle: one works on the host's own text block, the
 * other on a file.
 */
#include <map>
#include <string>

#include "enginelib/exported_text.h"
#include "enginelib/qhcalc.h"
#include "htmlpage/html_page.h"
#include "htmlpage/text_blocks.h"

namespace {

// Starts with a blank header and footer. These two lie beside the page, so loading, saving or
// editing the page leaves them alone.
struct HeldPage {
  htmlpage::HtmlPage page;
  std::string header, footer;
};

/// By the handles that the host has chosen.
std::map<int32_t, HeldPage> pages;

// Gives a view and no copy, so the host's bytes must last as long as the result is used.
std::string_view given(const char* bytes, int32_t length) {
  return without_padding(exports::text(bytes, length));
}

// There is no separate call to open a page: the map's operator[] makes an empty one the first time
// a handle turns up, even in a call that only reads. Handle 0 means no page, so the operation is
// skipped, nothing enters the map and the status is failed. The status address may be null, the
// handle's may not.
void with_page(const int32_t* handle, int32_t* status, auto operation) {
  const Status result = *handle == 0 ? htmlpage::failed : operation(pages[*handle]);
  if (status) *status = result;
}

/// Header, footer or the page itself.
using KeptText = std::string& (*)(HeldPage&);
// A lambda without captures turns into a plain function pointer, which lets one getter and one
// setter serve all three texts.
constexpr KeptText header = [](HeldPage& held) -> std::string& { return held.header; };
constexpr KeptText footer = [](HeldPage& held) -> std::string& { return held.footer; };
constexpr KeptText whole_page = [](HeldPage& held) -> std::string& { return held.page.html; };

/// Blank without a page.
void get_text(KeptText kept, const int32_t* handle, char* result, int32_t result_length, int32_t* status) {
  std::string_view text = "";
  with_page(handle, status, [&](HeldPage& held) {
    // The view still holds after with_page returns, because the page it points into stays in the
    // map.
    text = kept(held);
    return 0;
  });
  // Runs for handle 0 too, so the host then gets blanks and not its old bytes. A header "abc" in a
  // room of 5 arrives as "abc" and two blanks.
  exports::put(text, result, result_length);
}

void set_text(KeptText kept, const int32_t* handle, std::string_view text, int32_t* status) {
  with_page(handle, status, [&](HeldPage& held) {
    // Copies the characters, so the host may reuse its buffer after the call.
    kept(held) = text;
    return 0;
  });
}

}  // namespace

void ADDTOHTMLTEXTBLOCK(char* block, int32_t block_length, const char* text, int32_t text_length) {
  // The block goes over with its whole room, padding included, since the added text has to fit
  // inside it. A negative length counts as no room.
  htmlpage::add_to_text_block({block, std::max(block_length, 0)}, given(text, text_length));
}

void REPLACEHTMLINFILE(const char* html, int32_t html_length, const char* id, int32_t id_length, const char* file,
                       int32_t file_length) {
  htmlpage::replace_in_file(given(html, html_length), given(id, id_length), given(file, file_length));
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_LOADHTMLTEMPLATE(const int32_t* handle, const char* file, int32_t file_length,
                                                   int32_t* status) {
  // The page's own result becomes the status; the other editing calls below work the same way.
  with_page(handle, status, [&](HeldPage& held) { return held.page.load(given(file, file_length)); });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SAVEHTMLFILE(const int32_t* handle, const char* file, int32_t file_length,
                                               int32_t* status) {
  with_page(handle, status, [&](HeldPage& held) { return held.page.save(given(file, file_length)); });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_RECALC(const int32_t* handle, int32_t* status) {
  // Changes nothing in an existing page; the status only tells whether the handle is usable.
  with_page(handle, status, [](HeldPage&) { return 0; });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_WRITETOWEBBROWSER(const int32_t* handle, const void*, int32_t* status) {
  // Fails for every handle, and the second argument is not read.
  with_page(handle, status, [](HeldPage&) { return htmlpage::failed; });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_COPYTABLEROW(const int32_t* handle, const char* id, int32_t id_length,
                                               const int32_t* count, int32_t* status) {
  // The count is read inside the operation, so it is not touched when the handle is 0.
  with_page(handle, status, [&](HeldPage& held) { return held.page.copy_row(given(id, id_length), *count); });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_REPLACEINNERHTML(const int32_t* handle, const char* id, int32_t id_length,
                                                   const char* html, int32_t html_length, int32_t* status) {
  with_page(handle, status,
            [&](HeldPage& held) { return held.page.replace_inner(given(id, id_length), given(html, html_length)); });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_REPLACEOUTERHTML(const int32_t* handle, const char* id, int32_t id_length,
                                                   const char* html, int32_t html_length, int32_t* status) {
  with_page(handle, status,
            [&](HeldPage& held) { return held.page.replace_outer(given(id, id_length), given(html, html_length)); });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_ADDHTMLAFTER(const int32_t* handle, const char* id, int32_t id_length,
                                               const char* html, int32_t html_length, int32_t* status) {
  with_page(handle, status,
            [&](HeldPage& held) { return held.page.add_after(given(id, id_length), given(html, html_length)); });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_CHANGESRC(const int32_t* handle, const char* id, int32_t id_length,
                                            const char* source, int32_t source_length, int32_t* status) {
  with_page(handle, status, [&](HeldPage& held) {
    // The same as CHANGEATTRIBUTE with the name fixed to "src".
    return held.page.set_attribute(given(id, id_length), "src", given(source, source_length));
  });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_CHANGEATTRIBUTE(const int32_t* handle, const char* id, int32_t id_length,
                                                  const char* name, int32_t name_length, const char* value,
                                                  int32_t value_length, int32_t* status) {
  with_page(handle, status, [&](HeldPage& held) {
    return held.page.set_attribute(given(id, id_length), given(name, name_length), given(value, value_length));
  });
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_DONE(const int32_t* handle, int32_t* status) {
  // Has to come before the erase, since with_page would create the page anew. With handle 0 it
  // reports failure, and the erase then finds nothing.
  with_page(handle, status, [](HeldPage&) { return 0; });
  pages.erase(*handle);
}

int16_t KWHTMLOUTPUT_mp_$CHTMLOUTPUT_DOESTHISIDEXIST(const int32_t* handle, const char* id, int32_t id_length,
                                                     int32_t* status) {
  bool exists = false;
  with_page(handle, status, [&](HeldPage& held) {
    exists = held.page.has(given(id, id_length));
    return 0;
  });
  // True is -1, all sixteen bits set, and not 1. Handle 0 gives 0, so only the status tells a
  // missing page from a missing id.
  return exists ? -1 : 0;
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_GETFOOTER(char* result, int32_t result_length, const int32_t* handle,
                                            int32_t* status) {
  get_text(footer, handle, result, result_length, status);
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SETFOOTER(const int32_t* handle, const char* text, int32_t text_length,
                                            int32_t* status) {
  set_text(footer, handle, given(text, text_length), status);
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_GETHEADER(char* result, int32_t result_length, const int32_t* handle,
                                            int32_t* status) {
  get_text(header, handle, result, result_length, status);
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SETHEADER(const int32_t* handle, const char* text, int32_t text_length,
                                            int32_t* status) {
  set_text(header, handle, given(text, text_length), status);
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_GETHTML(char* result, int32_t result_length, const int32_t* handle, int32_t* status) {
  // A page longer than the host's room comes back cut, with status 0 all the same.
  get_text(whole_page, handle, result, result_length, status);
}

void KWHTMLOUTPUT_mp_$CHTMLOUTPUT_SETHTML(const int32_t* handle, const char* text, int32_t text_length,
                                          int32_t* status) {
  // Replaces the whole text of the page directly, without going through load.
  set_text(whole_page, handle, given(text, text_length), status);
}

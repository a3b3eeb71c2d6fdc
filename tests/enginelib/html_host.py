"""Edits a page through the library as a host would. Argument: the library."""
import ctypes
import os
import sys
import tempfile

library = ctypes.CDLL(sys.argv[1])
PAGE, OTHER_PAGE, NO_PAGE = 7, 8, 0


def method(name):
    return getattr(library, "KWHTMLOUTPUT_mp_$CHTMLOUTPUT_" + name)


def words(values):
    for value in values:
        yield from (value, len(value)) if isinstance(value, bytes) else (ctypes.byref(ctypes.c_int32(value)),)


def call(name, *values):
    status = ctypes.c_int32(99)
    method(name)(*words(values), ctypes.byref(status))
    return status.value


def get(name, handle):
    text = ctypes.create_string_buffer(2048)
    method("GET" + name)(text, 2048, *words([handle]), None)
    return text.raw.rstrip()


with tempfile.TemporaryDirectory() as folder:
    file = os.path.join(folder, "page.htm").encode() + b"   "
    for step in (("SETHTML", b"<tr id=r></tr><p id=a>1</p><p id=b>2</p><img id=i>"), ("COPYTABLEROW", b"r", 1),
                 ("REPLACEINNERHTML", b"a  ", b"one  "), ("REPLACEOUTERHTML", b"b", b"two"),
                 ("ADDHTMLAFTER", b"i", b"end"), ("CHANGESRC", b"i", b"x.png"), ("CHANGEATTRIBUTE", b"a", b"class", b"c"),
                 ("SETHEADER", b"head"), ("SETFOOTER", b"foot"), ("RECALC",), ("SAVEHTMLFILE", file)):
        assert call(step[0], PAGE, *step[1:]) == 0, step
    block = ctypes.create_string_buffer(b"first".ljust(20), 20)
    library.ADDTOHTMLTEXTBLOCK(block, 20, b"second", 6)
    library.REPLACEHTMLINFILE(block, 20, *words([b"a", file]))
    assert call("LOADHTMLTEMPLATE", OTHER_PAGE, file) == 0

assert get("HTML", OTHER_PAGE) == (b'<tr id=r></tr><tr id=r></tr><p class="c" id=a>first<BR>second</p>'
                                   b'two<img src="x.png" id=i>end')
assert (get("HEADER", PAGE), get("FOOTER", PAGE), get("HEADER", OTHER_PAGE)) == (b"head", b"foot", b"")
method("DOESTHISIDEXIST").restype = ctypes.c_int16
assert [method("DOESTHISIDEXIST")(*words([PAGE, name]), None) for name in (b"a", b"b")] == [-1, 0]
for refused in (("RECALC", NO_PAGE), ("LOADHTMLTEMPLATE", PAGE, file), ("REPLACEINNERHTML", PAGE, b"none", b"x"),
                ("COPYTABLEROW", PAGE, b"r", 2**31 - 1), ("WRITETOWEBBROWSER", PAGE, 0)):
    assert call(*refused) == -1, refused
assert call("DONE", PAGE) == 0 and get("HTML", PAGE) == b""

"""Makes the help files of the data folder, DRAV1.HL1 (index) and DRAV1.HL2 (lines), from catalogue/help.txt.

make_help.py CATALOGUE DATA_FOLDER
"""

import struct
import sys
from pathlib import Path

ENTRIES_A_RECORD, INDEX_RECORD, LINE_RECORD = 10, 180, 78


def main(catalogue, data_folder):
    sections, lines = {}, []
    for row in (Path(catalogue) / "help.txt").read_text().splitlines():
        cells = [cell.strip() for cell in row.split("|")]
        if cells[0] != "help":
            continue
        section, text = cells[1:]
        if len(text) > LINE_RECORD:
            sys.exit(f"help.txt: too long: {text}")
        lines.append(text)
        first = sections.get(section, (len(lines),))[0]
        sections[section] = (first, len(lines))

    entries = [struct.pack("<10sii", key.ljust(10).encode(), *place) for key, place in sections.items()]
    unused = struct.pack("<10sii", b" " * 10, 0, 0)
    entries += [unused] * (-len(entries) % ENTRIES_A_RECORD)
    head = struct.pack("<ii", 1 + len(entries) // ENTRIES_A_RECORD, len(lines)).ljust(INDEX_RECORD, b"\0")
    (Path(data_folder) / "DRAV1.HL1").write_bytes(head + b"".join(entries))
    (Path(data_folder) / "DRAV1.HL2").write_bytes(b"".join(line.ljust(LINE_RECORD).encode() for line in lines))


main(*sys.argv[1:])

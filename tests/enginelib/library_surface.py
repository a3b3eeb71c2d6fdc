"""The library exports just what its header declares, and needs no windows; the server exports the property routines too:
library_surface.py CC HEADER LIBRARY SERVER"""
import re
import subprocess
import sys

compiler, header, library, server = sys.argv[1:]


def output(*command):
    return subprocess.run(command, check=True, capture_output=True, text=True).stdout


def exports(file):
    return {line.split()[-1] for line in output("nm", "-D", "--defined-only", file).splitlines()}


declared = set()
for declaration in output(compiler, "-E", "-P", "-x", "c", header).split(";"):
    label = re.search(r"__asm__\s*\((.*)\)", declaration, re.S)
    name = re.search(r"([\w$]+)\s*\(", re.sub(r"#.*", "", declaration))
    if label:
        declared.add("".join(re.findall(r'"(.*?)"', label[1])))
    elif name and "typedef" not in declaration:
        declared.add(name[1])
exported = exports(library)
assert "QH1781" in declared
assert declared == exported, f"only declared: {declared - exported}, only exported: {exported - declared}"
assert {"QH1485", "QH0956", "QH1286", "SETUP", "SATT", "TRNPRP"} <= exports(server)

needed = output("ldd", library)
assert "libc.so" in needed and not re.search(r"libfltk|libX11", needed), needed

"""The library exports just what its header declares, and needs no windows: library_surface.py CC HEADER LIBRARY"""
import re
import subprocess
import sys

compiler, header, library = sys.argv[1:]


def output(*command):
    return subprocess.run(command, check=True, capture_output=True, text=True).stdout


declared = set()
for declaration in output(compiler, "-E", "-P", "-x", "c", header).split(";"):
    label = re.search(r"__asm__\s*\((.*)\)", declaration, re.S)
    name = re.search(r"([\w$]+)\s*\(", re.sub(r"#.*", "", declaration))
    if label:
        declared.add("".join(re.findall(r'"(.*?)"', label[1])))
    elif name and "typedef" not in declaration:
        declared.add(name[1])
exported = {line.split()[-1] for line in output("nm", "-D", "--defined-only", library).splitlines()}
assert "QH1781" in declared
assert declared == exported, f"only declared: {declared - exported}, only exported: {exported - declared}"

needed = output("ldd", library)
assert "libc.so" in needed and not re.search(r"libfltk|libX11", needed), needed

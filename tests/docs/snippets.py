#!/usr/bin/env python3
"""snippets.py BUILD_FOLDER PAGE: runs the hosts and commands of a page as its reader would.

Blocks marked `sh` or `python` are run in their order, in a folder that looks like the top of the repository. What a
`sh` block exports holds for the blocks behind it. A block whose mark is followed by a file name is saved under that
name. Each line of a `text` block must stand in what the block before it has printed.
"""
import contextlib
import ctypes
import os
import pathlib
import re
import subprocess
import sys
import tempfile

TOP = pathlib.Path(__file__).resolve().parents[2]
build, page = map(pathlib.Path, sys.argv[1:])


def run(language, code, folder, environment):
    """What the block prints. `environment` takes over its exports."""
    exports = folder / "exports"
    command = {"sh": ["bash", "-ec", f"{code}env -0 >{exports}"], "python": [sys.executable, "-c", code]}[language]
    done = subprocess.run(command, cwd=folder, env=environment, stdout=subprocess.PIPE, encoding="latin1")
    if done.returncode != 0:
        sys.exit(f"{page.name}: this ends with {done.returncode}:\n{code}\n{done.stdout}")
    if language == "sh":
        environment.update(entry.split("=", 1) for entry in exports.read_text().split("\0") if entry)
    return done.stdout


def wait_for_all():
    """A server may outlive the command that has ended it, and still write into the folder."""
    with contextlib.suppress(ChildProcessError):
        while True:
            os.wait()


PR_SET_CHILD_SUBREAPER = 36  # orphans become children of this process
ctypes.CDLL(None).prctl(PR_SET_CHILD_SUBREAPER, 1, 0, 0, 0)
with tempfile.TemporaryDirectory() as name:
    folder = pathlib.Path(name)
    (folder / "build").symlink_to(build)
    for part in ("examples", "src", "tests"):
        (folder / part).symlink_to(TOP / part)
    environment = {key: value for key, value in os.environ.items() if key not in ("QRCDATA", "QRCROOT", "DISPLAY")}
    environment.update(HOME=name, TMPDIR=name)
    printed = None
    for language, file, code in re.findall(r"^```(\w*) ?(\S*)\n(.*?)^```$", page.read_text("utf-8"), re.M | re.S):
        if file:
            (folder / file).write_text(code)
        elif language in ("sh", "python"):
            printed = run(language, code, folder, environment)
        elif language == "text":
            for line in code.splitlines():
                if line not in printed:
                    sys.exit(f"{page.name} promises\n{line}\nbut this was printed:\n{printed}")
    wait_for_all()
    if printed is None:
        sys.exit(f"{page.name} has nothing to run")

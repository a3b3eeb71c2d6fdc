"""Has jobs answered by the built server, and reads answers as a client would."""

import os
import re
import subprocess
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

REGISTRY = r"""[HKEY_LOCAL_MACHINE\software\VELD Vurozuderevev\Calvera\Poller]
Workdir = "C:\WORK\POLLER\"
Bupdir = "C:\WORK\POLLER\BUP\"
Poller_nos = "00_00_00_00_00_00_00_00_00"
poll_time = "0.001"
"""
KILL = "<DRAV1_INPUT>\n<kill_program>YES</kill_program>\n</DRAV1_INPUT>\n"


def answer_files(build, jobs):
    """The bytes of the whole answer to each job, which is given in bytes too. One server computes them all."""
    with tempfile.TemporaryDirectory() as root:
        work = Path(root, "C/WORK/POLLER")
        work.mkdir(parents=True)
        names = [f"{i:03}" for i in range(len(jobs))]
        for name, job in zip(names, jobs):
            (work / f"{name}_INP.XML").write_bytes(job)
        (work / "LAST_INP.XML").write_text(KILL)
        Path(root, "registry.txt").write_text(REGISTRY)
        subprocess.run([build / "bin/qhpoll", "POLLER_VISIBILITY=HIDDEN"], cwd=root,
                       env=os.environ | {"QRCROOT": root, "QRCDATA": f"{build}/DATA/"}, timeout=200)
        return [(work / f"{name}_OUT.XML").read_bytes() for name in names]


def lines(file):
    """Those of the last DRAV1_OUTPUT in an answer's bytes, without their indentation."""
    output = file.decode("latin-1").rpartition("<DRAV1_OUTPUT>")[2].partition("</DRAV1_OUTPUT>")[0]
    return [line.strip() for line in output.strip().splitlines()]


def answers(build, jobs):
    """The lines of the answer to each job, which has a server of its own."""
    with ThreadPoolExecutor(4) as pool:
        return [lines(file) for [file] in pool.map(lambda job: answer_files(build, [job.encode("latin-1")]), jobs)]


def values(lines):
    """(sections around it, name, value) of every element that has a value."""
    sections = []
    for line in lines:
        if element := re.fullmatch(r"<([^>]+)>(.*)</\1>", line.strip()):
            yield tuple(sections), element[1], element[2].strip()
        elif line.strip().startswith("</"):
            sections.pop()
        elif line.strip().startswith("<"):
            sections.append(line.strip()[1:-1])

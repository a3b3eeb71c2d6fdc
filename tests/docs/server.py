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
poll_time = "0.01"
"""


def answer_file(build, job):
    """The bytes of the whole answer to a job, which is given in bytes too."""
    with tempfile.TemporaryDirectory() as root:
        work = Path(root, "C/WORK/POLLER")
        work.mkdir(parents=True)
        (work / "JOB_INP.XML").write_bytes(job)
        Path(root, "registry.txt").write_text(REGISTRY)
        subprocess.run([build / "bin/qhpoll", "POLLER_VISIBILITY=HIDDEN", "POLLER_RUNMODE=TRANSIENT"], cwd=root,
                       env=os.environ | {"QRCROOT": root, "QRCDATA": f"{build}/DATA/"}, timeout=200)
        return (work / "JOB_OUT.XML").read_bytes()


def answer(build, job):
    """The lines of the last DRAV1_OUTPUT, without their indentation."""
    text = answer_file(build, job.encode("latin-1")).decode("latin-1")
    output = text.rpartition("<DRAV1_OUTPUT>")[2].partition("</DRAV1_OUTPUT>")[0]
    return [line.strip() for line in output.strip().splitlines()]


def answers(build, jobs):
    with ThreadPoolExecutor(4) as pool:
        return list(pool.map(lambda job: answer(build, job), jobs))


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

"""Runs the two example hosts on the example files: batch_hosts.py EXAMPLES C_HOST LIBRARY"""
import os
import pathlib
import re
import subprocess
import sys
import tempfile

examples, c_host, library = pathlib.Path(sys.argv[1]), sys.argv[2], sys.argv[3]
files = [examples / "screw_unit.in", examples / "reciprocating_unit.in"]


def without_time(text):
    return re.sub(r"\d{4}/\d\d/\d\d - .*\n", "", text).strip()


with tempfile.TemporaryDirectory() as folder:
    root = pathlib.Path(folder)
    (root / "C/WORK/BATCHINPUT").mkdir(parents=True)
    (root / "current").mkdir()

    def run(*command):
        return subprocess.run(command, cwd=root / "current", env={**os.environ, "QRCROOT": folder},
                              capture_output=True, encoding="cp865")

    refused = run(c_host, files[0])
    assert refused.returncode == 1, refused
    assert refused.stdout == " QH1781-directory definition error - aborting !\n", refused

    (root / "registry.txt").write_text("[HKEY_LOCAL_MACHINE\\software\\VELD Vurozuderevev\\Calvera]\n")
    answers = [run(c_host, name) for name in files]
    for answer in answers:
        assert answer.returncode == 0 and not answer.stderr and "ERROR" not in answer.stdout, answer
        assert answer.stdout.startswith("DRAV1_Batch version:"), answer.stdout
        assert 150 < float(re.search(r"(\S+) +cooling capacity +kW", answer.stdout)[1]) < 300, answer.stdout

    # One process that computes both answers as two processes do.
    both = run(sys.executable, examples / "host.py", library, *files)
    assert without_time(both.stdout) == without_time("\n".join(answer.stdout for answer in answers)), both
    assert not os.listdir(root / "current"), "the host's folder stays as it was"

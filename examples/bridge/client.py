#!/usr/bin/env python3
"""client.py JKBRIDGE JOB.xml: has one job answered through the bridge, and prints the answer.

It works in the current folder. QRCROOT and QRCDATA are those of the server.
"""
import os
import pathlib
import shutil
import socket
import struct
import subprocess
import sys
import time

REQUEST, CLOSE, RUN_JOB = 2, 2, 3
bridge_program, job = sys.argv[1:]
root = pathlib.Path(os.environ.get("QRCROOT", pathlib.Path.home() / ".qrc"))

# Programs know each other by their titles: datagram sockets in the folder "windows".
titles = root / "windows"
titles.mkdir(parents=True, exist_ok=True)
own_title = titles / "Compressor Message Receiver"
own_title.unlink(missing_ok=True)
link = socket.socket(socket.AF_UNIX, socket.SOCK_DGRAM)
link.bind(str(own_title))
link.settimeout(30)


def send(command):
    while bridge.poll() is None:
        try:
            return link.sendto(struct.pack("<iB", REQUEST, command), str(titles / "jkbridge"))
        except (FileNotFoundError, ConnectionRefusedError):
            time.sleep(0.01)  # the bridge is still starting
    sys.exit("the bridge has ended")


# The bridge hands this job to the server when it closes.
pathlib.Path("cancel_inp.xml").write_text("<DRAV1_INPUT>\n<kill_program>YES</kill_program>\n</DRAV1_INPUT>\n")
bridge = subprocess.Popen([bridge_program, "qhpoll", "JOB_INP.XML", r"C:\WORK\POLLER\JOB_OUT.XML"])
try:
    shutil.copy(job, "JOB_INP.XML")
    send(RUN_JOB)
    if link.recv(9)[-1] != 0:
        sys.exit("the server could not be started")
    answer = root / "C/WORK/POLLER/JOB_OUT.XML"
    if not answer.exists():
        sys.exit("the job was not answered in time")
    sys.stdout.buffer.write(answer.read_bytes())  # before closing: the answer to the kill job takes its place
finally:
    send(CLOSE)
    bridge.wait()

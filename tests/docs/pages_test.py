#!/usr/bin/env python3
"""Holds the pages on jobs, answers and errors to the code and to the built server: pages_test.py BUILD_FOLDER"""

import contextlib
import functools
import math
import re
import sys
import tempfile
import unittest
from pathlib import Path

sys.dont_write_bytecode = True  # the source tree stays as it is
ROOT = Path(__file__).resolve().parents[2]
sys.path.append(str(ROOT / "tools/docs"))

import fill_tables
import server
from fill_tables import read

BUILD = Path(sys.argv.pop(1)).resolve()
JOBS, ANSWERS, ERRORS, FIRST = (read(f"docs/{page}.md") for page in ("jobs", "answers", "errors", "first_plant"))


# --- The pages ---

def rows(page, head):
    """The cells of every row of the tables whose first column has this head."""
    tables = re.findall(rf"^\| {head} \|.*\n\|[-|]+\n((?:\|.*\n)+)", page, re.M)
    return [[cell.strip() for cell in row.split("|")[1:-1]] for table in tables for row in table.splitlines()]


def quoted(cell):
    return re.findall("`(.+?)`", cell)


def listed(page, head):
    return {name for row in rows(page, head) for name in quoted(row[0])}


def pattern(text):
    """Blanks don't count, and … is anything."""
    return ".*".join(re.escape(part.replace(" ", "")) for part in text.split("…"))


def says(shown, text):
    return re.fullmatch(pattern(shown), text.replace(" ", "")) is not None


def shown_jobs():
    """Every whole job of the pages, with the (path, value) that the block behind it shows of its answer."""
    blocks = re.findall(r"^```(\w+)\n(.*?)^```", JOBS + ERRORS + FIRST, re.M | re.S)
    for (_, job), (kind, excerpt) in zip(blocks[::2], blocks[1::2], strict=True):
        lines = excerpt.splitlines()
        yield job, paths(lines) if kind == "xml" else [line.split(maxsplit=1) for line in lines]


# --- The code ---

def sources(*patterns):
    files = [file for glob in patterns for file in sorted(ROOT.glob(glob))]
    return "\n".join(file.read_text(encoding="latin-1") for file in files)


def catalogue_messages():
    """(place, kind, number, name, text)"""
    for line in read("catalogue/messages.txt").splitlines():
        if section := re.match(r"section (\w+) (\w+)", line):
            place, kind = section.groups()
        elif message := re.match(r'message (\S+) +(\S+) +"(.*)"', line):
            yield place, kind, *message.groups()


def unit_errors():
    """Those that the code raises. A condenser's and a desuperheater's go by the names of another place."""
    errors = [row for row in catalogue_messages() if row[1] == "error"]
    named = {(place, number) for place, _, number, name, _ in errors if name != "-"}
    names_of = {"condenser": "evaporator", "desuperheater": "subcooler"}
    return [text for place, _, number, _, text in errors
            if (names_of.get(place, place), number) in named and "not used" not in text]


def order_refusals():
    texts = {number: text for text, number in re.findall(r'"(.*)", +// (\d+)', read("src/order/input/message_texts.h"))}
    return [texts[number] for number in re.findall(r" = ([1-9]\d*),", read("src/order/input/reasons.h"))]


def written_errors():
    """Texts that stand in the code itself; of some it is only the beginning."""
    places = {
        r'(?:refuse\(|message\.assign\(|job_status::\w+, | \? | : )"([^"\n]{12,})"': [
            "src/xmlio/job/request_s*.cpp", "src/poller/jobs/job_[ic]*.cpp", "src/models/definition_check.cpp"],
        r'(?:failure_of\(.*, |return |event\.assign\()"((?!XML file read completed)[^"]{12,})"': [
            "src/poller/jobs/job_computation.cpp", "src/xmlio/job/job_lines.cpp"],
        r'(?:return refuse\(.*, |not_defined = )"([^"]+)"': ["src/unit/setup/exchanger_check.cpp"],
        r'" ?ERROR - ([^"]+)"': ["src/requests/*.cpp", "src/unit/**/*.cpp", "src/exchanger/**/*.cpp"],
    }
    return [text for expression, files in places.items() for text in re.findall(expression, sources(*files))]


# --- The server ---

def paths(lines):
    return [("/".join((*sections, name)), value) for sections, name, value in server.values(lines)]


def agrees(shown, value):
    """A page isn't wrong because a correlation has moved a number by a hair."""
    try:
        return math.isclose(float(shown), float(value), rel_tol=0.01, abs_tol=0.1)
    except ValueError:
        return says(shown, value)


@functools.cache
def shown_answers():
    return server.answers(BUILD, [job for job, _ in shown_jobs()])


def with_defaults(job):
    """The job, with every plain default of the page's tables written out that it leaves unsaid."""
    for mode, section, table in re.findall(r"<!-- defaults: (\w+) (\w+) -->\n\n((?:\|.*\n)+)", JOBS):
        own = re.search(rf"<{section}>\n(.*?)</{section}>", job, re.S)
        if f">{mode}<" not in job or not own:
            continue
        lines = [f"<{name}>{default}</{name}>\n" for names, _, default in rows(table, "element")
                 if re.fullmatch(r"[-\d.]+|[A-Z]\w*", default) for name in quoted(names) if f"<{name}>" not in own[1]]
        job = job[:own.start(1)] + "".join(lines) + job[own.start(1):]
    return job


class Pages(unittest.TestCase):
    maxDiff = None

    def assert_none(self, found, complaint):
        self.assertFalse(sorted(set(found)), complaint)

    def test_generated_tables_are_those_of_the_code(self):
        for page in fill_tables.PAGES:
            self.assertEqual(read(page), fill_tables.filled(page, BUILD), "run tools/docs/fill_tables.py")

    def test_links_lead_somewhere(self):
        for page in [ROOT / "README.md", *ROOT.glob("docs/*.md")]:
            for file, anchor in re.findall(r"\]\(([^)#]*)#?([^)]*)\)", page.read_text("utf-8")):
                target = page.parent / file if file else page
                self.assertTrue(target.exists(), f"{page.name} -> {file}")
                if anchor:
                    headings = re.findall("^#+ (.*)", target.read_text("utf-8"), re.M)
                    anchors = [re.sub(r"[^\w -]", "", heading).lower().replace(" ", "-") for heading in headings]
                    self.assertIn(anchor, anchors, f"{page.name} -> {file}")

    def test_job_elements_are_those_that_the_reader_knows(self):
        known = set(re.findall(r'"(.*?)"', fill_tables.array(fill_tables.TAGS, "tags")))
        self.assertEqual(known, listed(JOBS, "element"))

    def test_answer_elements_are_those_that_the_code_writes(self):
        code = sources("src/xmlio/answer/*", "src/order/bill/order_block.cpp", "src/poller/jobs/*answer*.cpp")
        named_first = r'(?:\((?:target|answer), |\b(?:text|number|grouped|section)\((?:target_, )?|{)"([^" <]+)"[,)]'
        written = set(re.findall(named_first, code)) - {"S-D", "*start*"}  # these two are values
        self.assert_none(written - listed(ANSWERS, "element"), "docs/answers.md lacks them")
        # The code puts the stage or the side in front of some.
        stems = {re.sub("^[HL]P|^evap_side(?=.)", "", name) for name in listed(ANSWERS, "element")}
        self.assert_none((stem for stem in stems if f'"{stem}"' not in code), "no answer has them")

    def test_each_element_of_the_sample_answers_is_told_with_its_block(self):
        told = {}
        for blocks, chapter in re.findall(r"<!-- blocks: (.*?) -->(.*?)(?=^## |\Z)", ANSWERS, re.M | re.S):
            told |= dict.fromkeys(blocks.split(), listed(chapter, "element"))
        samples = [file.read_text(encoding="latin-1") for file in ROOT.glob("examples/*.xml")]
        self.assertTrue(samples)
        missing = []
        for answer in server.answers(BUILD, samples) + shown_answers():
            for sections, name, _ in server.values(answer):
                block = sections[0] if sections else "DRAV1_OUTPUT"
                names = {*sections, name} - told["DRAV1_OUTPUT"] - told.get(block, set())
                missing += [f"{block}: {name}" for name in names]
        self.assert_none(missing, "docs/answers.md lacks them")

    def test_every_answer_is_parsed_as_shown(self):
        parse = re.search(r"^```python\n(.*?)^```", ANSWERS, re.M | re.S)[1]
        unit, selection = (read(f"examples/{name}.xml") for name in ("reciprocating_unit_order", "compressor_selection"))
        text = "<order_number>Склад &amp; Co., 5 °C, " + "Завод " * 40
        jobs = [re.sub("<order_number>[^<]*", text, unit), re.sub("<project_title>[^<]*", "<project_title>" + "Ж" * 30, selection),
                unit.replace("<type>108<", "<type>1 08<"), '<?xml version="1.0" encoding="utf-8"?>\n' + unit]
        for job in jobs:
            with self.subTest(job), tempfile.TemporaryDirectory() as folder, contextlib.chdir(folder):
                [answer] = server.answer_files(BUILD, [job.encode()])
                Path("JOB_OUT.XML").write_bytes(answer)
                found = {}
                exec(parse, found)
                self.assertIsNotNone(found["root"].find(".//DRAV1_OUTPUT"))

    def test_every_error_has_its_row(self):
        shown = listed(ERRORS, "text")
        missing = [text for text in unit_errors() + order_refusals() if not any(says(row, text) for row in shown)]
        missing += [text for text in written_errors() if not any(row.startswith(text.strip()) for row in shown)]
        self.assert_none(missing, "docs/errors.md lacks them")

    def test_every_text_of_the_page_is_still_said(self):
        whole = [row[-1] for row in catalogue_messages()] + order_refusals()
        literals = "\n".join(re.findall(r'"(.*)"', sources("src/**/*.cpp"))).replace(" ", "")
        gone = [text for text in listed(ERRORS, "text") if not any(says(text, said) for said in whole)
                and max(text.replace(" ", "").split("…"), key=len).strip("()") not in literals]
        self.assert_none(gone, "no answer has them")

    def test_jobs_are_answered_as_shown(self):
        for (job, shown), answer in zip(shown_jobs(), shown_answers()):
            with self.subTest(shown[0][0]):
                rest = iter(paths(answer))
                for path, value in shown:
                    found = any(path == its_path and agrees(value, its_value) for its_path, its_value in rest)
                    self.assertTrue(found, f"{path} {value}, but {[v for p, v in paths(answer) if p == path]}")
                troubles = [line for line in answer if re.search("(?i)error|WARNING", line)]
                told = [path for path, value in shown if "error" in path or "WARNING" in value]
                self.assertEqual(len(troubles), len(told), troubles)

    def test_writing_out_the_defaults_changes_no_answer(self):
        def timeless(answer):
            return [line for line in answer if not re.match("<order_(time|date)|<input_error", line)]

        jobs = [with_defaults(job) for job, _ in shown_jobs()]
        self.assertIn("<motor_margin>", jobs[0])
        for job, answer, plain in zip(jobs, server.answers(BUILD, jobs), shown_answers()):
            with self.subTest(job):
                self.assertEqual(timeless(answer), timeless(plain))


if __name__ == "__main__":
    unittest.main()

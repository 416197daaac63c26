#!/usr/bin/env python3
"""A planner's way through all six programs, as docs/FirstStudy.md tells it, clicked in a copy of the installation:
a project, a lighter pavement, a converted weather year, a run with it and one without, their comparison, a movie.

Usage: journey.py SUITE [FOLDER]; with a folder, the copy and all that the programs leave stay there."""
import contextlib, csv, datetime, math, os, pathlib, re, shutil, statistics, subprocess, sys, tempfile, time

SOURCES = pathlib.Path(__file__).resolve().parents[2]
sys.dont_write_bytecode = True
sys.path.insert(0, str(SOURCES / "tools/drive"))
import drive

PATIENCE, LONG_WORK = 60, 900  # seconds, enough for a loaded machine and for the sanitizers
ROAD_ROWS = range(7, 12)  # of the example's area, from the south


def blocks_of_the_study(language):
    return re.findall(f"```{language}\n(.*?)```", (SOURCES / "docs/FirstStudy.md").read_text("utf-8"), re.S)


def wait_until(condition, what, seconds=PATIENCE):
    end = time.monotonic() + seconds
    while not condition():
        assert time.monotonic() < end, f"{what}: not within {seconds} s"
        time.sleep(0.2)


def sunny_year():
    """An EPW file for the place of the example."""
    lines = ["LOCATION,Here,,,,1,50.11,8.68,1,100", "DESIGN CONDITIONS,0", "TYPICAL/EXTREME PERIODS,0",
             "GROUND TEMPERATURES,0", "HOLIDAYS/DAYLIGHT SAVINGS,No,0,0,0", "COMMENTS 1,", "COMMENTS 2,",
             "DATA PERIODS,1,1,Data,Sunday, 1/ 1,12/31"]
    for hours in range(8760):
        day, hour = datetime.date(2001, 1, 1) + datetime.timedelta(hours=hours), hours % 24 + 1
        sun = max(0, math.sin((hour - 6.5) / 12 * math.pi))
        fields = {1: day.year, 2: day.month, 3: day.day, 4: hour, 7: round(18 + 8 * sun, 1), 8: 12, 9: 50,
                  10: 101300, 13: 350, 14: round(800 * sun), 16: round(120 * sun), 21: 225, 22: 2.5}
        lines.append(",".join(str(fields.get(n, 0)) for n in range(1, 36)))
    return "\n".join(lines)


def copy_as_new(suite, root):
    """The installation without the projects, databases and settings that its owner has made since."""
    owners = shutil.ignore_patterns("Workspace", "sys.userdata", "sys.workbench", "sys.events", "tempMovie",
                                    "*.cfx", "lastrun.infx", "his.story*")
    shutil.copytree(suite, root, ignore=owners)
    for folder in ("sys.userdata", "sys.workbench"):
        (root / folder).mkdir()
    for settings in (SOURCES / "data").glob("*.infox"):
        shutil.copy(settings, root / "sys.basedata")
    shutil.copytree(SOURCES / "data/Workspace", root / "Workspace")


def shows_window(program, title):
    """Whether any program shows such a window on this one's screen."""
    search = ["xdotool", "search", "--onlyvisible", "--name", title]
    return subprocess.run(search, env=program.env, capture_output=True).returncode == 0


def leave(program, window):
    program.close(window)
    assert program.exit_code() == 0


class Journey:
    def __init__(self, suite, folder):
        self.home = folder / "home"
        self.root = folder / "a copy in Zürich"
        self.project = self.root / "Workspace/Street"
        self.env = {name: str(self.home) for name in ("HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR")}
        self.home.mkdir(0o700, parents=True)
        copy_as_new(suite, self.root)

    @contextlib.contextmanager
    def start(self, name, *arguments):
        with drive.Program(self.root / name, *arguments, cwd=self.home, env=self.env, patience=PATIENCE,
                           limit=LONG_WORK) as program:
            try:
                yield program
            except Exception:
                print(f"{name} has printed:\n{program.output()[-4000:]}", file=sys.stderr)
                raise

    def run(self, *command):
        done = subprocess.run(command, cwd=self.project, env={**os.environ, **self.env}, timeout=LONG_WORK,
                              stdin=subprocess.DEVNULL, capture_output=True)
        assert done.returncode == 0, (command, done.stdout[-2000:], done.stderr)
        return done.stdout

    def look_at_the_example(self):
        with self.start("win64/Vistrel4", self.root / "Workspace/Example/Courtyard.VSMX") as viewer:  # no results there
            viewer.mouse("screenimage", "400,400", "left", 0)
            assert re.search(r"Data:2\d\.\d+ °C", viewer.read("statusText"))
            leave(viewer, "TQuor_mainform")

    def make_a_project(self):
        with self.start("win32/Hubstead") as hub:
            hub.click("Manage Projects and Workspaces")
            hub.click("Create a new Project")
            hub.set("ProjectName", "Street")
            hub.set("ProjectFolder", "Street")
            hub.click("Apply Project settings")
            hub.answer("Yes")
            assert not hub.audit()
            hub.click("Done")
            hub.click("Exit")
            assert hub.exit_code() == 0
        assert (self.project / "project.infox").exists()

    def start_the_programs_from_the_hub(self):
        # A screen for each: without a window manager, the new window covers the hub. It ends with its screen.
        for button, title in (("Database Manager", "Armarium"), ("Quor-core", "Quorvel V4"), ("Vistrel", "NewMap")):
            with self.start("win32/Hubstead") as hub:
                assert not shows_window(hub, title)
                hub.click(button)
                wait_until(lambda: shows_window(hub, title), f"the window of {button}")

    def make_a_lighter_pavement(self):
        with self.start("win32/Armarium") as manager:
            manager.select("Profiles > QvDataItemTree1", "System Profiles > *ASPHAL*")
            manager.click("Profiles > A_ItemCreateUserCopy")
            manager.click("Profiles > lItemID")
            manager.set("MaskEdit1", "BRIGHT")
            manager.click("OK")
            manager.select("Profiles > QvItemPropertyList1", "Albedo")
            manager.keys("Profiles > QvItemPropertyList1", "Return")
            manager.set("MaskEdit1", "0.45")
            manager.click("OK")
            manager.click("A_SaveDatabase")
            leave(manager, "TMainform")

    def describe_two_simulations(self):
        (self.home / "Downloads").mkdir()
        (self.home / "Downloads/Year.epw").write_text(sunny_year())
        (simulation,) = blocks_of_the_study("xml")
        (self.project / "Dark.vozo").write_text(re.sub(r"<simDuration> \d+", "<simDuration> 1", simulation))
        for commands in blocks_of_the_study("sh"):
            self.run("sh", "-ec", commands)

    def run_in_the_console(self):
        self.run(self.root / "win64/Quorvel4", self.root / "Workspace", "Street", "Dark.vozo")

    def run_in_the_window(self):
        with self.start("win64/Quorvel4Window") as kernel:
            kernel.set("cb_Project", "Street")
            kernel.click("btLoadSim")
            kernel.choose(self.project / "Light.vozo")
            kernel.click("btRun")
            wait_until(lambda: kernel.state("btRun")["enabled"], "the end of the run", LONG_WORK)
            log = kernel.read("tasks")
            assert "Log simulation as finished" in log and "invalid profiles" not in log, log[-2000:]
            leave(kernel, "Tgui")

    def open_both_runs(self, viewer, topic):
        viewer.click("btShowNavigator")
        for file_set, run in (("A", "Light"), ("B", "Dark")):
            viewer.click("btShowFiles" + file_set)
            viewer.click("Select file...")
            viewer.choose(max((self.project / f"{run}_output/{topic}").glob(f"{run}_*_2*.QDX")))

    def compare_the_runs(self):
        with self.start("win64/Vistrel4") as viewer:
            self.open_both_runs(viewer, "surface")
            viewer.click("btShow2D")
            viewer.set("cbData", "T Surface  (°C)")
            viewer.click("bt_compare2D")
            viewer.click("savemapas")
            viewer.choose(self.project / "Difference.VSMX")
            viewer.click("Karteexportieren1")
            viewer.choose(self.project / "Difference.bmp", "*bmp*")
            leave(viewer, "TQuor_mainform")
        assert (self.project / "Difference.bmp").read_bytes().startswith(b"BM")

    def export_a_table_of_the_saved_map(self):
        with self.start("win64/Vistrel4", self.project / "Difference.VSMX") as viewer:
            viewer.click("btExportLayer")
            viewer.click("btExport")
            viewer.choose(self.project / "Difference.csv", "*csv*")
        road, elsewhere = [], []
        for cell in csv.DictReader((self.project / "Difference.csv").read_text("cp1252").splitlines()):
            (road if int(cell["Y (Grid)"]) in ROAD_ROWS else elsewhere).append(float(cell["Data"]))
        assert (len(road), len(elsewhere)) == (150, 750)
        road, elsewhere = statistics.median(road), statistics.median(elsewhere)
        assert -20 < road < -3 and abs(elsewhere) < 1, f"the road changes by {road} K, the rest by {elsewhere} K"

    def make_a_movie(self):
        movie = self.project / "Flight.mp4"
        with self.start("win64/Vistrel4") as viewer:
            viewer.click("btSettings")
            viewer.select("settingsTree", "Movie*")
            viewer.set("e_ffmpegpath", shutil.which("ffmpeg"))
            viewer.click("OK")
            self.open_both_runs(viewer, "atmosphere")
            viewer.click("btShow3D")
            viewer.set("cbData", "Potential Air*")
            viewer.click("bt_compare3D")
            viewer.set("tv_map", True, "Datalayer3D Settings")
            viewer.select("tv_map", "Datalayer3D Settings")
            viewer.set("Filter by location", True)
            viewer.set("ELowerZ3D", 3)
            viewer.set("EUpperZ3D", 3)
            viewer.click("btUpdate")
            viewer.click("btMapsAndScenes")
            viewer.set("e_IncrementAnimation", "1")
            viewer.click("AddPos3DBt")
            viewer.set("e_camhorizontal", 40)
            viewer.click("btApply3Dsettings")
            viewer.click("AddPos3DBt")
            viewer.click("btMakeMovie")
            viewer.set("cb_FormatPreset", "*H.264*browsers")
            viewer.set("ed_outfilename", movie)
            viewer.set("cbPlayMovieAfter", False)
            viewer.set("cbCloseTerminal", True)
            viewer.click("Create movie...")
            wait_until(lambda: viewer.state("Create movie...")["enabled"], "the end of the movie", LONG_WORK)
        sums = self.run("ffmpeg", "-v", "error", "-i", movie, "-f", "framecrc", "-").splitlines()
        pictures = {line.split()[-1] for line in sums if not line.startswith(b"#")}
        assert len(pictures) >= 20, f"a flight of one second has {len(pictures)} different pictures"


def travel(suite, folder):
    journey = Journey(suite, folder)
    for step in (journey.look_at_the_example, journey.make_a_project, journey.start_the_programs_from_the_hub,
                 journey.make_a_lighter_pavement, journey.describe_two_simulations, journey.run_in_the_console,
                 journey.run_in_the_window, journey.compare_the_runs, journey.export_a_table_of_the_saved_map,
                 journey.make_a_movie):
        print(time.strftime("%X"), step.__name__.replace("_", " "), flush=True)
        step()


if __name__ == "__main__":
    if len(sys.argv) not in (2, 3):
        sys.exit(__doc__)
    with tempfile.TemporaryDirectory() as temporary:
        travel(pathlib.Path(sys.argv[1]), pathlib.Path(sys.argv[2] if len(sys.argv) == 3 else temporary).resolve())

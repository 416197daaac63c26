#!/usr/bin/env python3
"""A planner's way through all six programs, clicked as a user would, in a copy of the installation:
a project, a lighter pavement, a converted weather year, a run with it and one without, their comparison, a movie.

Usage: journey.py SUITE [FOLDER]; with a folder, the copy and all that the programs leave stay there."""
import datetime, math, os, pathlib, re, shutil, subprocess, sys, tempfile

sys.dont_write_bytecode = True
sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[2] / "tools/drive"))
import drive


class Journey:
    def __init__(self, suite, folder):
        self.root = folder / "a copy"
        self.project = self.root / "Workspace/Street"
        self.env = {"HOME": str(folder), "XDG_CONFIG_HOME": str(folder), "XDG_RUNTIME_DIR": str(folder)}
        for part in suite.iterdir():
            if part.name in ("Workspace", "sys.userdata", "sys.workbench"):  # without what its owner has made
                (self.root / part.name).mkdir(parents=True)
            else:
                shutil.copytree(part, self.root / part.name, ignore=shutil.ignore_patterns("*.cfx", "lastrun.infx"))
        data = pathlib.Path(__file__).resolve().parents[2] / "data"
        for settings in data.glob("*.infox"):
            shutil.copy(settings, self.root / "sys.basedata")
        self.example = shutil.copytree(data / "Workspace/Example", self.root / "Workspace/Example")

    def start(self, program, *arguments):
        return drive.Program(self.root / program, *arguments, env=self.env, patience=20, limit=300)

    def run(self, program, *arguments):
        done = subprocess.run([self.root / program, *arguments], env={**os.environ, **self.env}, capture_output=True)
        assert done.returncode == 0, (done.stdout[-2000:], done.stderr)

    def look_at_the_example(self):
        with self.start("win64/Vistrel4", self.example / "Courtyard.VSMX") as viewer:  # its results are not there
            viewer.mouse("screenimage", "400,400", "left", 0)
            assert re.search(r"Data:2\d\.\d+ °C", viewer.read("statusText"))
            viewer.close("TQuor_mainform")
            assert viewer.exit_code() == 0

    def make_a_project(self):
        with self.start("win32/Hubstead") as hub:
            hub.click("btProjectManager")
            hub.click("A_NewProject")
            hub.set("ProjectName", "Street")
            hub.set("ProjectFolder", "Street")
            hub.click("A_ApplyChanges")
            hub.answer("Yes")
            assert not hub.audit()
            hub.click("Done")
            hub.click("Exit")
            assert hub.exit_code() == 0
        assert (self.project / "project.infox").exists()

    def convert_a_weather_year(self):
        lines = ["LOCATION,Here,,,,1,51,7,1,50", "DESIGN CONDITIONS,0", "TYPICAL/EXTREME PERIODS,0",
                 "GROUND TEMPERATURES,0", "HOLIDAYS/DAYLIGHT SAVINGS,No,0,0,0", "COMMENTS 1,", "COMMENTS 2,",
                 "DATA PERIODS,1,1,Data,Sunday, 1/ 1,12/31"]
        for hours in range(8760):
            day, hour = datetime.date(2001, 1, 1) + datetime.timedelta(hours=hours), hours % 24 + 1
            sun = max(0, math.sin((hour - 6.5) / 12 * math.pi))
            fields = {1: day.year, 2: day.month, 3: day.day, 4: hour, 7: round(18 + 8 * sun, 1), 8: 12, 9: 50,
                      10: 101300, 13: 350, 14: round(800 * sun), 16: round(120 * sun), 21: 225, 22: 2.5}
            lines.append(",".join(str(fields.get(n, 0)) for n in range(1, 36)))
        (self.project / "Here.epw").write_text("\n".join(lines))
        self.run("win64/ConvertWeather", self.project / "Here.epw", self.project / "Here.forcing")

    def describe_two_simulations(self):
        for name in ("Courtyard.INX", "AirFilters.qdb", "CoolingDevices.qdb"):
            shutil.copy(self.example / name, self.project)
        forcing = "".join(f"<{key}> 1 </{key}>\n" for key in ("forceT", "forceQ", "forceWind", "forceRadClouds"))
        text = (self.example / "Courtyard.vozo").read_text("cp1252").replace("<simDuration> 3", "<simDuration> 1")
        text = re.sub("<SimpleForcing>.*</SimpleForcing>",
                      f"<FullForcing>\n<fileName> Here.forcing </fileName>\n{forcing}</FullForcing>", text, flags=re.S)
        for name in ("Dark", "Light"):
            (self.project / f"{name}.vozo").write_text(text.replace("> Courtyard <", f"> {name} <"), "cp1252")

    def run_in_the_console(self):
        self.run("win64/Quorvel4", self.root / "Workspace", "Street", "Dark.vozo")

    def make_the_asphalt_lighter(self):
        with self.start("win32/Armarium") as manager:
            manager.select("Profiles > QvDataItemTree1", "System Profiles > *ASPHAL*")
            manager.click("Profiles > A_ItemCreateUserCopy")
            manager.select("Profiles > QvDataItemTree1", "User Profiles > *ASPHAL*")
            manager.select("Profiles > QvItemPropertyList1", "Albedo")
            manager.keys("Profiles > QvItemPropertyList1", "Return")
            manager.set("MaskEdit1", "0.45")
            manager.click("OK")
            manager.click("A_SaveDatabase")
            manager.close("TMainform")
            assert manager.exit_code() == 0

    def run_in_the_window(self):
        with self.start("win64/Quorvel4Window") as kernel:
            kernel.set("cb_Project", "Street")
            kernel.click("btLoadSim")
            kernel.choose(self.project / "Light.vozo")
            kernel.click("btRun")
            kernel.patience = 600
            kernel.click("btLoadSim")  # not before the run has ended
            assert "Log simulation as finished" in kernel.read("tasks")

    def open_result(self, viewer, file_set, run, topic):
        viewer.click("btShowFiles" + file_set)
        viewer.click("Select file...")
        viewer.choose(max((self.project / f"{run}_output/{topic}").glob(f"{run}_*.QDX")))

    def compare_the_runs(self):
        with self.start("win64/Vistrel4") as viewer:
            viewer.click("btShowNavigator")
            self.open_result(viewer, "A", "Light", "surface")
            self.open_result(viewer, "B", "Dark", "surface")
            viewer.click("btShow2D")
            viewer.set("cbData", "T Surface  (°C)")
            viewer.click("bt_compare2D")
            viewer.click("savemapas")
            viewer.choose(self.project / "Difference.VSMX")
            viewer.click("Karteexportieren1")
            viewer.choose(self.project / "Difference.bmp", "*bmp*")
            viewer.click("btExportLayer")
            viewer.click("btExport")
            viewer.choose(self.project / "Difference.csv", "*csv*")
        assert (self.project / "Difference.bmp").read_bytes().startswith(b"BM")
        rows = (self.project / "Difference.csv").read_text("cp1252").splitlines()
        change = sorted(float(row.rsplit(",", 1)[1]) for row in rows if re.match(r'"\d+,\d+"', row))
        assert len(change) == 30 * 30 and change[100] < -3 and abs(change[450]) < 1, "only the street gets cooler"
        with self.start("win64/Vistrel4", self.project / "Difference.VSMX") as viewer:
            assert "Difference" in viewer.read("TQuor_mainform")

    def make_a_movie(self):
        with self.start("win64/Vistrel4") as viewer:
            viewer.click("btSettings")
            viewer.select("settingsTree", "Movie*")
            viewer.set("e_ffmpegpath", shutil.which("ffmpeg"))
            viewer.click("OK")
            viewer.click("btShowNavigator")
            self.open_result(viewer, "A", "Light", "atmosphere")
            viewer.click("btShow3D")
            viewer.set("cbSpecial", "Objects*")
            viewer.click("bt_create3D")
            viewer.click("btMapsAndScenes")
            viewer.set("e_IncrementAnimation", "1")
            viewer.click("AddPos3DBt")
            viewer.set("e_camhorizontal", 40)
            viewer.click("btApply3Dsettings")
            viewer.click("AddPos3DBt")
            viewer.click("btMakeMovie")
            viewer.set("cb_FormatPreset", "*H.264*browsers")
            viewer.set("ed_outfilename", self.project / "Flight.mp4")
            viewer.set("cbPlayMovieAfter", False)
            viewer.set("cbCloseTerminal", True)
            viewer.click("Create movie...")
            viewer.set("cbPlayMovieAfter", False)  # not before the movie is made
        frames = subprocess.check_output(["ffprobe", "-v", "error", "-show_entries", "stream=nb_frames",
                                          "-of", "csv=p=0", self.project / "Flight.mp4"])
        assert int(frames) >= 25, frames


def travel(suite, folder):
    journey = Journey(suite, folder)
    for step in (journey.look_at_the_example, journey.make_a_project, journey.convert_a_weather_year,
                 journey.describe_two_simulations, journey.run_in_the_console, journey.make_the_asphalt_lighter,
                 journey.run_in_the_window, journey.compare_the_runs, journey.make_a_movie):
        print(step.__name__.replace("_", " "), flush=True)
        step()


if __name__ == "__main__":
    if len(sys.argv) not in (2, 3):
        sys.exit(__doc__)
    with tempfile.TemporaryDirectory() as temporary:
        travel(pathlib.Path(sys.argv[1]), pathlib.Path(sys.argv[2] if len(sys.argv) == 3 else temporary).resolve())

#!/usr/bin/env python3
"""Makes the README's pictures and the example's saved map with the real programs, after ./run example."""
import pathlib, shutil, subprocess, sys, tempfile

ROOT = pathlib.Path(__file__).resolve().parents[1]
sys.dont_write_bytecode = True
sys.path.insert(0, str(ROOT / "tools/drive"))
import drive


def picture(program, name, control=None):
    """A small file: three quarters of the size, and 256 colours."""
    with tempfile.NamedTemporaryFile(suffix=".png") as whole:
        program.screenshot(whole.name, control)
        smaller = "scale=iw*3/4:-1:flags=lanczos,split[a][b];[a]palettegen[p];[b][p]paletteuse=dither=none"
        subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", whole.name, "-filter_complex", smaller,
                        ROOT / f"docs/pictures/{name}.png"], check=True)


def open_result(viewer, suite, topic):
    viewer.click("btShowNavigator")
    viewer.click("btShowFilesA")
    viewer.click("Select file...")
    viewer.choose(max((suite / "Workspace/Example/Courtyard_output" / topic).glob("Courtyard_*_2*.QDX")))


def finish_the_page(viewer, footnote):
    viewer.select("tv_map", "Text and Labels")
    viewer.set("e_textfootright", footnote)
    viewer.click("btUpdate")
    for _ in range(3):
        viewer.click("bt_Zoomout")


def without_folders(saved, suite):
    """A map that ships: its palette and its special set keep their names, but not the folders of this machine."""
    for file in ("sys.colors/palettes/Default.COLX", "sys.vistrel/specials/quorvel.sldx"):
        path, name = str(suite / file).encode(), pathlib.Path(file).name.encode()
        saved = saved.replace(bytes([len(path)]) + path, bytes([len(name)]) + name)
    assert str(suite).encode() not in saved
    return saved


def map_of_the_air(suite):
    with drive.Program(suite / "win64/Vistrel4") as viewer:
        open_result(viewer, suite, "atmosphere")
        viewer.click("btShow2D")
        for layer, variable in (("cbData", "Potential Air*"), ("cbSpecial", "Objects*"), ("cbVectorX", "Flow u*"),
                                ("cbVectorY", "Flow v*"), ("cbVectorZ", "Flow w*")):
            viewer.set(layer, variable)
        viewer.set("se_cut", 3)
        viewer.click("bt_create2D")
        viewer.set("tv_map", True, "Vector Settings")
        viewer.select("tv_map", "Vector Settings")
        viewer.set("E_veclaenge", 0.05)
        viewer.set("e_veclegtitle", "Wind")
        viewer.set("cb_ShowVectorlayerLegend", True)
        finish_the_page(viewer, "Grey: buildings. Turquoise: cooling devices. Violet: an air filter")
        viewer.select("tv_map", "Datalayer Legend")
        viewer.mouse("screenimage", "250,300", "left", 0)
        picture(viewer, "map")
        viewer.click("btLiveConnection")  # the link would name folders of this machine
        viewer.click("btClearLink")
        viewer.click("OK")
        viewer.click("savemapas")
        viewer.choose(suite / "Saved.VSMX")
    saved = without_folders((suite / "Saved.VSMX").read_bytes(), suite)
    (ROOT / "data/Workspace/Example/Courtyard.VSMX").write_bytes(saved)


def scene_of_the_facades(suite):
    with drive.Program(suite / "win64/Vistrel4") as viewer:
        open_result(viewer, suite, "atmosphere")
        viewer.click("btShow3D")
        viewer.set("cbSpecial", "Objects*")
        viewer.click("bt_create3D")
        open_result(viewer, suite, "buildings/dynamic")
        viewer.click("btShow3D")
        viewer.set("cbFacades", "*Node 1*")
        viewer.click("bt_create3D")
        viewer.set("tv_map", True, "Facadelayer3D Settings")
        viewer.set("tv_map", True, "Facadelayer3D Legend")
        for control, value in (("e_camvertical", 305), ("e_camhorizontal", 30), ("e_ty", 6), ("e_tz", -72)):
            viewer.set(control, value)
        viewer.click("btApply3Dsettings")
        finish_the_page(viewer, "The example project")
        viewer.set("e_subtitle", "Temperature of the facades")
        viewer.click("btUpdate")
        picture(viewer, "scene")


def wall_in_the_database(suite):
    with drive.Program(suite / "win32/Armarium") as manager:
        manager.select("Walls > QvDataItemTree1", "System* > *rick*")
        picture(manager, "database", "TMainform")


if __name__ == "__main__":
    (ROOT / "docs/pictures").mkdir(exist_ok=True)
    with tempfile.TemporaryDirectory(prefix="Quorvel-") as folder:
        copy = shutil.copytree(ROOT / "build/suite", pathlib.Path(folder), dirs_exist_ok=True)
        for make in (map_of_the_air, scene_of_the_facades, wall_in_the_database):
            make(copy)

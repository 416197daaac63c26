#!/usr/bin/env python3
"""Works a Qt 6 Widgets program from outside, as a user would. Usage: drive.py PROGRAM [ARGUMENT...] < VERBS"""
import ctypes, hashlib, json, os, pathlib, re, shlex, shutil, signal, socket, subprocess, sys, tempfile, time

PACKAGES = "g++ pkg-config qt6-base-dev xvfb xdotool"
BUTTONS = {"left": 1, "middle": 2, "right": 3, "wheel-up": 4, "wheel-down": 5}


class Failed(Exception):
    """The program did not let a user do this, hangs, has ended or has crashed."""


def probe():
    """The library to preload, compiled on first use."""
    if not all(map(shutil.which, ("g++", "pkg-config", "Xvfb", "xdotool"))):
        raise Failed(f"drive needs the Debian packages {PACKAGES}")
    source = pathlib.Path(__file__).with_name("Probe.cpp")
    folder = pathlib.Path(tempfile.gettempdir(), f"drive-{os.getuid()}")
    folder.mkdir(0o700, exist_ok=True)
    if folder.lstat().st_uid != os.getuid():
        raise Failed(f"{folder} belongs to somebody else")
    library = folder / (hashlib.sha256(source.read_bytes()).hexdigest()[:16] + ".so")
    if not library.exists():
        part = library.with_suffix(f".{os.getpid()}")
        line = 'g++ -std=c++20 -shared -fPIC "$0" -o "$1" $(pkg-config --cflags --libs Qt6Widgets)'
        if subprocess.run(["sh", "-c", line, source, part]).returncode:
            raise Failed(f"the probe does not compile; drive needs the Debian packages {PACKAGES}")
        part.rename(library)
    return library


def spawn(command, **options):
    """A process that does not outlive this one."""
    return subprocess.Popen(command, start_new_session=True, stdin=subprocess.DEVNULL,
                            preexec_fn=lambda: ctypes.CDLL(None).prctl(1, signal.SIGKILL), **options)


class Program:
    """One running program on a screen of its own. patience: seconds to wait for a control; limit: for an answer."""

    def __init__(self, *command, cwd=None, env=None, patience=3, limit=30):
        library, self.patience, self.limit = probe(), patience, limit
        self.screen = spawn("Xvfb -displayfd 1 -screen 0 1600x900x24 -dpi 96 -nolisten tcp -noreset".split(),
                            stdout=subprocess.PIPE, stderr=subprocess.DEVNULL)
        self.env = {**os.environ, "DISPLAY": f":{int(self.screen.stdout.readline())}", "QT_QPA_PLATFORM": "xcb",
                    "LC_ALL": "C.UTF-8", "ASAN_OPTIONS": "verify_asan_link_order=0", **(env or {})}
        self.line, theirs = socket.socketpair()
        self.answers, self.log, self.last_click = self.line.makefile("rb"), tempfile.TemporaryFile("a+b"), (None, 0)
        with theirs:
            self.process = spawn(command, cwd=cwd, stdout=self.log, stderr=self.log, pass_fds=[theirs.fileno()],
                                 env={**self.env, "LD_PRELOAD": str(library), "DRIVE_SOCKET": str(theirs.fileno())})

    def __enter__(self):
        return self

    def __exit__(self, *error):
        for process, how in ((self.process, signal.SIGKILL), (self.screen, signal.SIGTERM)):
            if process.poll() is None:
                os.killpg(process.pid, how)
            process.wait()

    def _ask(self, verb, control=None, may_end=False, optional=False, **details):
        end = time.monotonic() + self.patience
        self.line.settimeout(self.limit)
        while True:
            try:
                self.line.sendall(json.dumps({"verb": verb, "control": control, **details}).encode() + b"\n")
                answer = json.loads(self.answers.readline())
            except TimeoutError:
                raise Failed(f"{verb} {control or ''}: the program has not answered for {self.limit} s") from None
            except (OSError, ValueError):
                code = self.exit_code()
                if may_end:
                    return None
                raise Failed(f"{verb} {control or ''}: the program has ended with code {code}") from None
            if "refused" not in answer or optional and answer["refused"].startswith("is not there"):
                return answer.get("result", {})
            if time.monotonic() >= end:
                raise Failed(f"{verb}: \"{control}\" {answer['refused']}")
            time.sleep(0.1)

    def _input(self, *words):
        subprocess.run(["xdotool", *map(str, words)], env=self.env, check=True)
        self._ask("settle", may_end=True)

    def _point(self, control, at, column=0):
        if isinstance(at, str) and not re.fullmatch(r"\d+,\d+", at):
            return self._ask("point", control, item=at, column=int(column))
        return self._ask("point", control, **dict(zip("xy", map(int, at.split(",") if isinstance(at, str) else at))))

    def _press(self, point, button="left", clicks=1):
        if point == self.last_click[0]:  # two clicks, not a double click
            time.sleep(max(0, self.last_click[1] + 0.5 - time.monotonic()))
        self._input("mousemove", *point, *["click", "--delay", 0, BUTTONS[button]] * clicks)
        self.last_click = (point if clicks else None, time.monotonic())

    def dump(self):
        return self._ask("dump")

    def windows(self):
        return [state for state in self.dump() if "window" in state]

    def audit(self):
        return self._ask("audit")

    def state(self, control):
        return self._ask("state", control)

    def read(self, control):
        state = self.state(control)
        return state["items"] if "items" in state and not state["text"] else state["text"]

    def shows(self, control):
        return self._ask("state", control, optional=True).get("visible", False)

    def screenshot(self, file, control=None):
        self._ask("screenshot", control, file=os.path.abspath(file))

    def click(self, control):
        if point := self._ask("click", control, may_end=True):
            self._press(point)

    def set(self, control, value, item=None, column=0):
        self._ask("set", control, value=str(value), item=item, column=int(column))

    def mouse(self, control, at=(), button="left", clicks=1, column=0):
        self._press(self._point(control, at, column), button, int(clicks))

    select = mouse

    def drag(self, control, at, target, to):
        (x, y), (u, v) = self._point(control, at), self._point(target, to)
        self._input("mousemove", x, y, "mousedown", 1)
        for step in range(1, 7):
            self._input("mousemove", x + (u - x) * step // 6, y + (v - y) * step // 6)
        self._input("mouseup", 1)

    def keys(self, control, *keys):
        self._ask("focus", control)
        self._input("key", *keys)

    def answer(self, button="OK"):
        text = self.read("QMessageBox")
        self.click("QMessageBox > " + button)
        return text

    def choose(self, file, kind=None):
        if kind:
            self.set("QFileDialog > fileTypeCombo", kind)
        self._ask("choose", "QFileDialog", may_end=True, file=os.path.abspath(file))

    def close(self, window):
        self._ask("close", window, may_end=True)

    def output(self):
        self.log.seek(0)
        return self.log.read().decode(errors="replace")

    def exit_code(self):
        try:
            code = self.process.wait(self.limit)
        except subprocess.TimeoutExpired:
            raise Failed(f"the program still runs after {self.limit} s") from None
        if code < 0:
            raise Failed(f"the program has crashed ({signal.strsignal(-code)}): {self.output()[-200:]!r}")
        return code


if __name__ == "__main__":
    try:
        with Program(*sys.argv[1:] or sys.exit(__doc__)) as program:
            for verb, *words in filter(None, (shlex.split(line, comments=True) for line in sys.stdin)):
                result = getattr(program, verb)(*words)
                for row in result if isinstance(result, list) else [] if result is None else [result]:
                    print(json.dumps(row, ensure_ascii=False) if isinstance(row, dict) else row, flush=True)
    except Failed as failure:
        sys.exit(str(failure))

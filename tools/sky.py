#!/usr/bin/env python3
"""Paints the three pictures of the viewer's sky box into data/sys.basedata/skyboxtextures.

They join without seams because all are views of one sky, and their outermost pixels lie exactly on the box's edges.
One picture serves all four walls, so that sky looks the same after a quarter turn."""
import math, pathlib, random, struct

FOLDER = pathlib.Path(__file__).resolve().parents[1] / "data/sys.basedata/skyboxtextures"
ZENITH, HAZE, GROUND = (92, 144, 212), (222, 229, 235), (176, 182, 170)
CLOUD, CLOUD_SHADE = (253, 253, 253), (222, 228, 238)
LATTICE = [random.Random(n).random() - 0.5 for n in range(64 * 64)]


def mix(a, b, part):
    return [x + (y - x) * part for x, y in zip(a, b)]


def ramp(value, start, end):
    """Rises smoothly from 0 at the start to 1 at the end."""
    t = min(max((value - start) / (end - start), 0), 1)
    return t * t * (3 - 2 * t)


def noise(x, y):
    i, j = math.floor(x), math.floor(y)
    south, north = ([LATTICE[row % 64 * 64 + column % 64] for column in (i, i + 1)] for row in (j, j + 1))
    west, east = mix(south, north, ramp(y, j, j + 1))
    return west + (east - west) * ramp(x, i, i + 1)


def cloudiness(x, y):
    """At a place of the cloud deck; the same after a quarter turn."""
    return sum(noise(u * 2**octave + 7.3 * octave, v * 2**octave + 3.1) * 0.55**octave
               for u, v in ((x, y), (-y, x), (-x, -y), (y, -x)) for octave in range(5))


def sky(x, y, z):
    """The colour in a direction; z is up."""
    height = z / math.hypot(x, y, z)
    if height <= 0:
        return HAZE
    clear = mix(HAZE, ZENITH, 1 - (1 - height)**3)
    distance = 2 / (z + 0.25 * math.hypot(x, y))  # the deck sinks towards the horizon
    density = cloudiness(x * distance, y * distance) - 2 * ramp(height, 0.45, 0.95)  # overhead the symmetry would show
    cloud = mix(CLOUD, CLOUD_SHADE, ramp(density, 0.6, 1.6))
    return mix(clear, cloud, 0.9 * ramp(density, 0.1, 0.9) * ramp(height, 0, 0.2))


def ground(x, y):
    """Also covers the wide plane under the model, which thus fades into the haze."""
    return mix(HAZE, GROUND, (1 - min(math.hypot(x, y), 1))**2)


def picture(size, colour_at):
    """Rows from the top. The colour is asked for to the right and upwards, both from -1 to 1."""
    steps = [2 * n / (size - 1) - 1 for n in range(size)]
    return [[colour_at(right, -down) for right in steps] for down in steps]


def bmp(rows):
    """Of a square whose size is a multiple of 4."""
    pixels = bytes(round(part) for row in reversed(rows) for colour in row for part in reversed(colour))
    return struct.pack("<2sI4xIIiiHH24x", b"BM", 54 + len(pixels), 54, 40, len(rows), len(rows), 1, 24) + pixels


# A baseline JPEG file as plain as can be: one step for all coefficients, and Huffman codes that are the symbols'
# positions in these lists, of 4 and of 8 bits.
STEP = 2
DC_SYMBOLS = list(range(12))
AC_SYMBOLS = [0x00, 0xF0] + [zeros << 4 | length for zeros in range(16) for length in range(1, 11)]
ZIGZAG = sorted(((v, u) for v in range(8) for u in range(8)), key=lambda at: (sum(at), at[1 - sum(at) % 2]))
COSINES = [[math.cos((2 * n + 1) * k * math.pi / 16) / (2 if k else 8**0.5) for n in range(8)] for k in range(8)]
YCBCR = ((0.299, 0.587, 0.114, -128), (-0.168736, -0.331264, 0.5, 0), (0.5, -0.418688, -0.081312, 0))


def coefficients(block):
    for _ in range(2):  # along the rows, then along the columns
        block = [[sum(a * b for a, b in zip(row, wave)) for row in block] for wave in COSINES]
    return [round(block[v][u] / STEP) for v, u in ZIGZAG]


def amplitude(value):
    length = abs(value).bit_length()
    return f"{value if value > 0 else value + 2**length - 1:0{length}b}" if value else ""


def block_bits(values, last_mean):
    change = amplitude(values[0] - last_mean)
    bits, zeros = f"{len(change):04b}{change}", 0
    for digits in map(amplitude, values[1:]):
        if digits:
            bits += f"{AC_SYMBOLS.index(0xF0):08b}" * (zeros // 16)
            bits += f"{AC_SYMBOLS.index(zeros % 16 << 4 | len(digits)):08b}{digits}"
        zeros = 0 if digits else zeros + 1
    return bits + (f"{AC_SYMBOLS.index(0x00):08b}" if zeros else "")


def jpeg(rows):
    """Of a square whose size is a multiple of 8."""
    size, bits, means = len(rows), "", [0, 0, 0]
    for top in range(0, size, 8):
        for left in range(0, size, 8):
            for n, (red, green, blue, offset) in enumerate(YCBCR):
                values = coefficients([[red * r + green * g + blue * b + offset for r, g, b in row[left:left + 8]]
                                       for row in rows[top:top + 8]])
                bits += block_bits(values, means[n])
                means[n] = values[0]
    scan = bytes(int(bits[n:n + 8].ljust(8, "1"), 2) for n in range(0, len(bits), 8))
    segments = [(0xE0, [*b"JFIF\0", 1, 1, 0, 0, 1, 0, 1, 0, 0]),
                (0xDB, [0] + [STEP] * 64),
                (0xC0, [8, *struct.pack(">HH", size, size), 3, 1, 0x11, 0, 2, 0x11, 0, 3, 0x11, 0]),
                (0xC4, [0x00] + [0] * 3 + [len(DC_SYMBOLS)] + [0] * 12 + DC_SYMBOLS),
                (0xC4, [0x10] + [0] * 7 + [len(AC_SYMBOLS)] + [0] * 8 + AC_SYMBOLS),
                (0xDA, [3, 1, 0, 2, 0, 3, 0, 0, 63, 0])]
    head = b"".join(struct.pack(">BBH", 0xFF, marker, len(body) + 2) + bytes(body) for marker, body in segments)
    return b"\xFF\xD8" + head + scan.replace(b"\xFF", b"\xFF\0") + b"\xFF\xD9"


if __name__ == "__main__":
    (FOLDER / "bluesky.jpg").write_bytes(jpeg(picture(512, lambda right, up: sky(right, 1, up))))
    (FOLDER / "Up.jpg").write_bytes(jpeg(picture(512, lambda right, up: sky(right, -up, 1))))
    (FOLDER / "down.bmp").write_bytes(bmp(picture(64, ground)))

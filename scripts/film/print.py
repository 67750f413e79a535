"""Prints the pages of the book into the frames of the film, and makes the files that the app shows.

python3 print.py WORK VARIANT OUT

WORK is as `desk.py` leaves it. For phones OUT gets onboarding_dolly_a.mp4, which sinks to the desk; onboarding_desk.jpg,
the desk at rest; onboarding_dolly_b.json, where the phone and the pages lie on it; and an onboarding_dolly_b_CODE.mp4 into
the phone for every language with pages. Other variants have their name in front.
"""

import glob
import json
import os
import subprocess
import sys

import numpy as np

FPS = 24
ASSETS = os.path.join(os.path.dirname(__file__), "../../public/assets/onboarding")
COLOURS = "scale=out_color_matrix=bt709:out_range=tv,format=yuv420p"


def read(path, grey=False, size=None):
    scale = ["-vf", f"scale={size[0]}:{size[1]}:flags=area"] if size else []
    probe = ["ffprobe", "-v", "error", "-show_entries", "stream=width,height", "-of", "csv=p=0", path]
    width, height = size or map(int, subprocess.check_output(probe).split(b"\n")[0].split(b","))
    kind = "gray" if grey else "rgb24"
    raw = subprocess.check_output(["ffmpeg", "-v", "error", "-i", path, *scale, "-f", "rawvideo", "-pix_fmt", kind, "-"])
    return np.frombuffer(raw, np.uint8).reshape(height, width, -1).astype(np.float32)


def placed(points, columns, rows, width, height):
    """For every pixel of a frame that shows a page, where on the page it lies, from 0 to 1; NaN elsewhere."""
    grid = np.array(points, np.float64).reshape(rows, columns, 2)
    found = np.full((height, width, 2), np.nan, np.float32)
    for r in range(rows - 1):
        for c in range(columns - 1):
            for corners in (((c, r), (c + 1, r), (c, r + 1)), ((c + 1, r), (c + 1, r + 1), (c, r + 1))):
                a, b, d = (grid[y, x] for x, y in corners)
                low = np.maximum(np.floor(np.minimum(np.minimum(a, b), d)), 0).astype(int)
                high = np.minimum(np.ceil(np.maximum(np.maximum(a, b), d)) + 1, (width, height)).astype(int)
                if (high <= low).any():
                    continue
                x, y = np.meshgrid(np.arange(low[0], high[0]) + 0.5, np.arange(low[1], high[1]) + 0.5)
                p, q = b - a, d - a
                area = p[0] * q[1] - q[0] * p[1]
                if abs(area) < 1e-6:
                    continue
                s = ((x - a[0]) * q[1] - (y - a[1]) * q[0]) / area
                t = ((y - a[1]) * p[0] - (x - a[0]) * p[1]) / area
                inside = (s >= -1e-6) & (t >= -1e-6) & (s + t <= 1 + 1e-6)
                (ca, ra), (cb, rb), (cd, rd) = corners
                u = (ca + (cb - ca) * s + (cd - ca) * t) / (columns - 1)
                v = (ra + (rb - ra) * s + (rd - ra) * t) / (rows - 1)
                part = found[low[1] : high[1], low[0] : high[0]]
                part[inside] = np.stack([u, v], -1)[inside]
    return found


def printed(frame, places, pages):
    """White paper leaves the frame as it is; ink darkens it."""
    frame = frame.copy()
    for place, page in zip(places, pages):
        seen = ~np.isnan(place[..., 0])
        if not seen.any():
            continue
        height, width = page.shape[:2]
        x = np.clip(place[seen][:, 0] * width - 0.5, 0, width - 1.001)
        y = np.clip(place[seen][:, 1] * height - 0.5, 0, height - 1.001)
        left, top = x.astype(int), y.astype(int)
        fx, fy = x - left, y - top
        ink = page[..., 0]
        above = ink[top, left] * (1 - fx) + ink[top, left + 1] * fx
        below = ink[top + 1, left] * (1 - fx) + ink[top + 1, left + 1] * fx
        frame[seen] *= ((above * (1 - fy) + below * fy) / 255)[:, None]
    return frame


def write(path, frames, rate=26):
    height, width = frames[0].shape[:2]
    source = ["-f", "rawvideo", "-pix_fmt", "rgb24", "-s", f"{width}x{height}", "-r", str(FPS), "-i", "-"]
    tags = ["-colorspace", "bt709", "-color_primaries", "bt709", "-color_trc", "bt709", "-color_range", "tv"]
    code = ["-vf", COLOURS, "-c:v", "libx264", "-preset", "veryslow", "-crf", str(rate), "-profile:v", "high", *tags]
    made = subprocess.Popen(
        ["ffmpeg", "-v", "error", "-y", "-threads", "2", *source, *code, "-movflags", "+faststart", path],
        stdin=subprocess.PIPE,
    )
    for frame in frames:
        made.stdin.write(np.clip(frame + 0.5, 0, 255).astype(np.uint8).tobytes())
    made.stdin.close()
    if made.wait():
        raise SystemExit(f"{path} was not written")


def main():
    work, variant, out = sys.argv[1:]
    with open(os.path.join(work, f"{variant}.json")) as file:
        track = json.load(file)
    rest = track["rest"]
    name = os.path.join(out, "onboarding_" + ("" if variant == "phone" else f"{variant}_"))
    paths = sorted(glob.glob(os.path.join(work, variant, "*.png")))
    frames = [read(path) for path in paths]
    height, width = frames[0].shape[:2]
    scale = width / track["w"]

    def places(number):
        points = track["frames"]
        return [placed(np.array(points[page][number]) * scale, 13, 17, width, height) for page in ("pageL", "pageR")]

    # As large as a page is seen, so that its letters neither flicker nor blur.
    across = max(np.ptp(np.array(track["frames"]["pageR"][rest - 1])[0::2]) * scale, 40)
    size = (min(540, round(across)), min(756, round(across * 1.4)))

    def pages(code):
        return [read(os.path.join(ASSETS, f"onboarding_book_{code}_{side}.png"), True, size) for side in ("left", "right")]

    still = os.path.join(work, f"{variant}_rest.png")
    if os.path.exists(still):
        subprocess.check_call(["ffmpeg", "-v", "error", "-y", "-i", still, "-q:v", "4", f"{name}desk.jpg"])
    shapes = {"screen": (2, 2), "pageL": (13, 17), "pageR": (13, 17)}
    at_rest = {
        "w": track["w"],
        "h": track["h"],
        "fps": FPS,
        "frames": 1,
        "grids": {grid: {"cols": cols, "rows": rows} for grid, (cols, rows) in shapes.items()},
        "data": {grid: [track["frames"][grid][rest - 1]] for grid in shapes},
    }
    with open(f"{name}dolly_b.json", "w") as file:
        json.dump(at_rest, file, separators=(",", ":"))

    with open(os.path.join(ASSETS, "onboarding_phone.json")) as file:
        codes = [lang["code"].lower().replace("-", "_") for lang in json.load(file)["langs"]]
    # The book lies open in the first language of the wheel when the film comes to rest.
    first = pages(codes[0])
    write(f"{name}dolly_a.mp4", [printed(frames[n], places(n), first) for n in range(rest)])
    dive = [(frames[n], places(n)) for n in range(rest, len(frames))]
    for code in codes:
        own = pages(code)
        write(f"{name}dolly_b_{code}.mp4", [printed(frame, place, own) for frame, place in dive], 28)


main()

"""The desk of the onboarding film: a lamplit desk, an open book with blank pages and a dark phone.

blender -b -P desk.py -- WORK VARIANT [FIRST LAST]   draws the frames of a variant into WORK/VARIANT/
blender -b -P desk.py -- WORK VARIANT track          writes where the phone's face and the pages lie in every frame
blender -b -P desk.py -- WORK VARIANT rest           draws the desk as the film comes to rest, WORK/VARIANT_rest.png
blender -b -P desk.py -- WORK still                  draws the desk without a phone, WORK/still.png

WORK holds the evening of the sign-in page, evening_VARIANT.png: the film begins there.
"""

import json
import math
import os
import sys

import bpy
from bpy_extras.object_utils import world_to_camera_view
from mathutils import Matrix, Vector

FPS = 24
SINKING, RESTING, DIVING = 60, 1, 24  # frames of the three moves
REST = SINKING
END = SINKING + DIVING
SIZES = {"phone": (1080, 2338), "tablet": (1200, 1600), "landscape": (1600, 900)}
DRAWN = {"phone": (540, 1170), "tablet": (720, 960), "landscape": (960, 540), "still": (1200, 1200)}
SAMPLES = int(os.environ.get("SAMPLES", "48"))

# In metres. x goes right, y away from the reader, z up; the desk is z = 0.
FACE = (0.0668, 0.1458)
PAGE = (0.100, 0.140)
PAGE_GRID = (13, 17)
VIEW = math.radians(46)  # from the top to the bottom of every frame


def smooth(t):
    t = min(1, max(0, t))
    return 4 * t**3 if t < 0.5 else 1 - (2 - 2 * t) ** 3 / 2


def linear(channel):
    return channel / 12.92 if channel <= 0.04045 else ((channel + 0.055) / 1.055) ** 2.4


def rgb(text):
    return [linear(int(text[i : i + 2], 16) / 255) for i in (1, 3, 5)] + [1]


# ---- Materials


def material(name, color, roughness=0.6, specular=0.3):
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    shader = made.node_tree.nodes["Principled BSDF"]
    shader.inputs["Base Color"].default_value = rgb(color)
    shader.inputs["Roughness"].default_value = roughness
    shader.inputs["Specular"].default_value = specular
    return made


def wood():
    made = material("wood", "#6b4226", 0.5, 0.2)
    nodes, links = made.node_tree.nodes, made.node_tree.links
    place = nodes.new("ShaderNodeTexCoord")
    stretch = nodes.new("ShaderNodeMapping")
    stretch.inputs["Scale"].default_value = (2.2, 34, 1)
    grain = nodes.new("ShaderNodeTexNoise")
    grain.inputs["Scale"].default_value = 1.6
    grain.inputs["Detail"].default_value = 7
    grain.inputs["Distortion"].default_value = 0.5
    colors = nodes.new("ShaderNodeValToRGB")
    colors.color_ramp.elements[0].position = 0.34
    colors.color_ramp.elements[0].color = rgb("#3d2414")
    colors.color_ramp.elements[1].position = 0.68
    colors.color_ramp.elements[1].color = rgb("#7d4f2e")
    links.new(place.outputs["Object"], stretch.inputs["Vector"])
    links.new(stretch.outputs["Vector"], grain.inputs["Vector"])
    links.new(grain.outputs["Fac"], colors.inputs["Fac"])
    links.new(colors.outputs["Color"], made.node_tree.nodes["Principled BSDF"].inputs["Base Color"])
    return made


def glowing(name, color=None, picture=None, strength=1.0):
    """Shows a colour or a picture exactly as it is, whatever light falls on it."""
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    nodes, links = made.node_tree.nodes, made.node_tree.links
    nodes.clear()
    light = nodes.new("ShaderNodeEmission")
    light.inputs["Strength"].default_value = strength
    if color:
        light.inputs["Color"].default_value = rgb(color)
    if picture:
        image = nodes.new("ShaderNodeTexImage")
        image.image = bpy.data.images.load(picture)
        image.extension = "EXTEND"
        links.new(image.outputs["Color"], light.inputs["Color"])
    links.new(light.outputs["Emission"], nodes.new("ShaderNodeOutputMaterial").inputs["Surface"])
    return made


# ---- Things


def mesh(name, points, faces, of, round_off=True, uv=None):
    data = bpy.data.meshes.new(name)
    data.from_pydata([tuple(point) for point in points], [], faces)
    if uv:
        layer = data.uv_layers.new()
        for loop in data.loops:
            layer.data[loop.index].uv = uv[loop.vertex_index]
    thing = bpy.data.objects.new(name, data)
    data.materials.append(of)
    for face in data.polygons:
        face.use_smooth = round_off
    bpy.context.collection.objects.link(thing)
    return thing


def sheet(name, at, columns, rows, of):
    """A surface over `at(u, v)`, both from 0 to 1; v goes from the top edge to the bottom one."""
    points = [at(c / columns, r / rows) for r in range(rows + 1) for c in range(columns + 1)]
    wide = columns + 1
    faces = [
        (r * wide + c, (r + 1) * wide + c, (r + 1) * wide + c + 1, r * wide + c + 1)
        for r in range(rows)
        for c in range(columns)
    ]
    return mesh(name, points, faces, of)


def box(name, size, place, of, turn=0.0, bevel=0.001):
    bpy.ops.mesh.primitive_cube_add(size=1, location=place, rotation=(0, 0, turn))
    thing = bpy.context.object
    thing.name = name
    thing.scale = size
    bpy.ops.object.transform_apply(location=False, rotation=False, scale=True)
    rounded = thing.modifiers.new("bevel", "BEVEL")
    rounded.width = bevel
    rounded.segments = 3
    thing.data.materials.append(of)
    return thing


BOOK = Matrix.Translation((0.004, 0.243, 0)) @ Matrix.Rotation(math.radians(-4), 4, "Z")


def page_at(side):
    """A point of a page: `side` is -1 for the left one; u goes from its left edge to its right one."""

    def at(u, v):
        out = u if side > 0 else 1 - u  # from the gutter to the edge
        rise = 0.007 + 0.013 * math.sin(math.pi * out**0.55) ** 0.8 * (1 - 0.3 * out) + 0.003 * out
        x = side * PAGE[0] * (out - 0.035 * out * out)
        return BOOK @ Vector((x, PAGE[1] * (0.5 - v), rise))

    return at


def book():
    paper = material("paper", "#f3e9d6", 0.85, 0.1)
    edge = material("edge", "#cdbfa6", 0.9, 0.05)
    cloth = material("cloth", "#6e2f1d", 0.8, 0.15)
    for side, name in ((-1, "left"), (1, "right")):
        at = page_at(side)
        sheet(f"page {name}", at, 48, 8, paper)
        # The other pages below it: the three edges that can be seen.
        rims = (
            [at(c / 48, 0) for c in range(49)],
            [at(c / 48, 1) for c in range(49)],
            [at(1 if side > 0 else 0, r / 8) for r in range(9)],
        )
        for number, rim in enumerate(rims):
            low = [Vector((point.x, point.y, 0.003)) for point in rim]
            faces = [(i, i + 1, len(rim) + i + 1, len(rim) + i) for i in range(len(rim) - 1)]
            mesh(f"edge {name} {number}", rim + low, faces, edge)
    cover = box("cover", (2 * PAGE[0] + 0.008, PAGE[1] + 0.008, 0.003), (0, 0, 0.0015), cloth)
    cover.matrix_world = BOOK @ cover.matrix_world


LEAN = math.radians(34)  # of the phone's face against the desk
PHONE = (
    Matrix.Translation((0, 0, 0.046)) @ Matrix.Rotation(math.radians(1.5), 4, "Z") @ Matrix.Rotation(LEAN, 4, "X")
)


def face_at(u, v):
    return PHONE @ Vector((FACE[0] * (u - 0.5), FACE[1] * (0.5 - v), 0))


def rounded(width, height, radius, z, steps=10):
    points = []
    for corner, (x, y) in enumerate(((1, 1), (-1, 1), (-1, -1), (1, -1))):
        for step in range(steps + 1):
            turn = math.pi / 2 * (corner + step / steps)
            points.append(
                Vector((x * (width / 2 - radius) + radius * math.cos(turn), y * (height / 2 - radius) + radius * math.sin(turn), z))
            )
    return points


def phone():
    rim, radius = 0.0027, 0.0098
    metal = material("metal", "#d8c3a5", 0.35, 0.6)
    metal.node_tree.nodes["Principled BSDF"].inputs["Metallic"].default_value = 0.4
    wide, high = FACE[0] + 2 * rim, FACE[1] + 2 * rim
    rings = [
        rounded(wide - 0.0012, high - 0.0012, radius, -0.0002),
        rounded(wide, high, radius, -0.0012),
        rounded(wide, high, radius, -0.0066),
        rounded(wide - 0.0012, high - 0.0012, radius, -0.0078),
    ]
    count = len(rings[0])
    faces = [
        (ring * count + i, ring * count + (i + 1) % count, (ring + 1) * count + (i + 1) % count, (ring + 1) * count + i)
        for ring in range(3)
        for i in range(count)
    ]
    mesh("frame", [PHONE @ p for ring in rings for p in ring], faces, metal)
    glass = [PHONE @ p for p in rounded(wide - 0.0012, high - 0.0012, radius, -0.0001)]
    mesh("glass", glass, [tuple(range(count))], glowing("dark", "#1a1714"), False)
    # What it leans on.
    back = PHONE @ Vector((0, 0.012, -0.0085))
    box("rest", (0.05, 0.02, back.z), (back.x, back.y + 0.012, back.z / 2), material("rest", "#3b2a1e"), bevel=0.003)


def surroundings():
    box("desk", (3.2, 1.3, 0.04), (0, 0.31, -0.02), wood(), bevel=0.004)
    cloth = [material(f"cloth {color}", color, 0.8, 0.15) for color in ("#2f4a44", "#8a5a24", "#4a2b3a")]
    paper = material("block", "#cdbfa6", 0.9, 0.05)
    for number, (turn, of) in enumerate(zip((0.22, 0.05, 0.3), cloth)):
        z = number * 0.022
        box(f"book {number}", (0.15, 0.21, 0.003), (-0.27, 0.33, z + 0.0015), of, turn)
        box(f"block {number}", (0.145, 0.203, 0.016), (-0.268, 0.33, z + 0.011), paper, turn)
        box(f"lid {number}", (0.15, 0.21, 0.003), (-0.27, 0.33, z + 0.0205), of, turn)
    # A cup, and tea in it.
    clay, tea = material("clay", "#b9683a", 0.35, 0.5), material("tea", "#3a1a0a", 0.1, 0.5)
    turned = [(0.0, 0.002), (0.026, 0.002), (0.034, 0.012), (0.037, 0.045), (0.038, 0.07), (0.035, 0.07), (0.034, 0.045), (0.03, 0.015)]
    steps = 64
    points = [
        Vector((0.225 + r * math.cos(2 * math.pi * i / steps), 0.24 + r * math.sin(2 * math.pi * i / steps), z))
        for r, z in turned
        for i in range(steps)
    ]
    faces = [
        (k * steps + i, k * steps + (i + 1) % steps, (k + 1) * steps + (i + 1) % steps, (k + 1) * steps + i)
        for k in range(len(turned) - 1)
        for i in range(steps)
    ]
    mesh("cup", points, faces, clay)
    disc = [Vector((0.225 + 0.0347 * math.cos(2 * math.pi * i / steps), 0.24 + 0.0347 * math.sin(2 * math.pi * i / steps), 0.058)) for i in range(steps)]
    mesh("tea", disc, [tuple(range(steps))], tea, False)
    bpy.ops.mesh.primitive_torus_add(location=(0.265, 0.225, 0.038), rotation=(math.pi / 2, 0, -0.35), major_radius=0.018, minor_radius=0.004)
    bpy.context.object.data.materials.append(clay)
    bpy.ops.object.shade_smooth()


def light():
    lamp = bpy.data.lights.new("lamp", "AREA")
    lamp.shape, lamp.size = "DISK", 0.16
    lamp.energy, lamp.color = 4.6, (1.0, 0.72, 0.46)
    thing = bpy.data.objects.new("lamp", lamp)
    thing.location = (-0.34, 0.2, 0.46)
    thing.rotation_euler = (Vector((0.02, 0.16, 0)) - thing.location).to_track_quat("-Z", "Y").to_euler()
    bpy.context.collection.objects.link(thing)
    # What comes in from the evening: the ground of the hills is also the ground on which the film stands.
    world = bpy.data.worlds.new("evening")
    world.use_nodes = True
    nodes, links = world.node_tree.nodes, world.node_tree.links
    seen, given = nodes["Background"], nodes.new("ShaderNodeBackground")
    seen.inputs["Color"].default_value = rgb("#221712")
    given.inputs["Color"].default_value = rgb("#6d5a58")
    given.inputs["Strength"].default_value = 0.6
    path, mix = nodes.new("ShaderNodeLightPath"), nodes.new("ShaderNodeMixShader")
    links.new(path.outputs["Is Camera Ray"], mix.inputs["Fac"])
    links.new(given.outputs["Background"], mix.inputs[1])
    links.new(seen.outputs["Background"], mix.inputs[2])
    links.new(mix.outputs["Shader"], nodes["World Output"].inputs["Surface"])
    bpy.context.scene.world = world


# ---- The camera

CENTRE = face_at(0.5, 0.5)
REST_PITCH = math.radians(52)
REST_DISTANCE = FACE[1] / (2 / 3) / 2 / math.tan(VIEW / 2) * 0.985
# The face stands a little below the middle: the book is seen above it.
ABOVE = 0.105 * 2 * math.tan(VIEW / 2)


def looking(place, pitch):
    """A camera at a place that looks away from the reader, down by `pitch`."""
    return Matrix.Translation(place) @ Matrix.Rotation(math.pi / 2 - pitch, 4, "X")


def resting_place():
    ahead = Vector((0, math.cos(REST_PITCH), -math.sin(REST_PITCH)))
    up = Vector((0, math.sin(REST_PITCH), math.cos(REST_PITCH)))
    return CENTRE - ahead * REST_DISTANCE + up * ABOVE * REST_DISTANCE


HIGH = Vector((0, -0.42, 0.62))


def camera_at(frame, variant):
    rest = resting_place()
    if frame <= REST:
        t = smooth((frame - 1) / (REST - 1))
        return looking(HIGH.lerp(rest, t), REST_PITCH * t)
    # Into the phone, square to its face, until nothing else is seen.
    t = ((frame - REST) / DIVING) ** 1.6
    width, height = SIZES[variant]
    high = 0.9 * min(FACE[1], FACE[0] * height / width)
    face = PHONE @ Matrix.Translation((0, 0, high / 2 / math.tan(VIEW / 2)))
    start = looking(rest, REST_PITCH)
    turn = start.to_quaternion().slerp(face.to_quaternion(), t)
    return Matrix.Translation(start.translation.lerp(face.translation, t)) @ turn.to_matrix().to_4x4()


def filmed(variant, work):
    scene = bpy.context.scene
    lens = bpy.data.cameras.new("camera")
    lens.sensor_fit = "VERTICAL"
    lens.angle = VIEW
    lens.clip_start, lens.clip_end = 0.002, 50
    camera = bpy.data.objects.new("camera", lens)
    bpy.context.collection.objects.link(camera)
    scene.camera = camera
    width, height = DRAWN[variant]
    scene.render.resolution_x, scene.render.resolution_y = width, height
    scene.render.resolution_percentage = 100
    if variant == "still":
        return scene, camera
    # The evening fills the first frame exactly.
    far = 3.0
    high = 2 * far * math.tan(VIEW / 2)
    wide = high * width / height
    corners = [(-wide / 2, high / 2), (-wide / 2, -high / 2), (wide / 2, -high / 2), (wide / 2, high / 2)]
    points = [HIGH + Vector((x, far, z)) for x, z in corners]
    picture = glowing("evening", picture=os.path.join(work, f"evening_{variant}.png"))
    hills = mesh("hills", points, [(0, 1, 2, 3)], picture, False, [(0, 1), (0, 0), (1, 0), (1, 1)])
    for ray in ("visible_diffuse", "visible_glossy", "visible_shadow"):
        setattr(hills, ray, False)
    return scene, camera


def track(scene, camera, variant):
    width, height = SIZES[variant]

    def grid(at, columns, rows):
        points = []
        for r in range(rows):
            for c in range(columns):
                seen = world_to_camera_view(scene, camera, at(c / (columns - 1), r / (rows - 1)))
                points += [round(seen.x * width, 2), round((1 - seen.y) * height, 2)]
        return points

    frames = {"screen": [], "pageL": [], "pageR": []}
    for frame in range(1, END + 1):
        camera.matrix_world = camera_at(frame, variant)
        bpy.context.view_layer.update()
        frames["screen"].append(grid(face_at, 2, 2))
        frames["pageL"].append(grid(page_at(-1), *PAGE_GRID))
        frames["pageR"].append(grid(page_at(1), *PAGE_GRID))
    return {"w": width, "h": height, "fps": FPS, "rest": REST, "frames": frames}


def main():
    work, variant, *rest = sys.argv[sys.argv.index("--") + 1 :]
    is_still = variant == "still"
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene, camera = filmed(variant, work)
    if rest == ["track"]:
        with open(os.path.join(work, f"{variant}.json"), "w") as file:
            json.dump(track(scene, camera, variant), file)
        return
    surroundings()
    book()
    if not is_still:
        phone()
    light()
    scene.render.engine = "CYCLES"
    scene.cycles.samples = SAMPLES
    scene.cycles.use_denoising = False
    scene.cycles.adaptive_threshold = 0.03
    scene.render.use_persistent_data = True
    scene.cycles.max_bounces = 3
    scene.cycles.sample_clamp_indirect = 2
    scene.cycles.caustics_reflective = scene.cycles.caustics_refractive = False
    scene.view_settings.view_transform = "Standard"
    scene.render.threads_mode, scene.render.threads = "FIXED", int(os.environ.get("THREADS", "3"))
    scene.render.image_settings.file_format = "PNG"
    if is_still:
        camera.matrix_world = camera_at(REST, variant)
        scene.render.filepath = os.path.join(work, "still.png")
        bpy.ops.render.render(write_still=True)
        return
    if rest == ["rest"]:
        # Looked at for the longest time, and cut to no film: as fine as a screen shows it.
        scene.render.resolution_x, scene.render.resolution_y = SIZES[variant]
        camera.matrix_world = camera_at(REST, variant)
        scene.render.filepath = os.path.join(work, f"{variant}_rest.png")
        bpy.ops.render.render(write_still=True)
        return
    first, last = (int(number) for number in rest) if rest else (1, END)
    for frame in range(first, last + 1):
        path = os.path.join(work, variant, f"{frame:03}.png")
        if os.path.exists(path):
            continue
        camera.matrix_world = camera_at(frame, variant)
        scene.render.filepath = path
        bpy.ops.render.render(write_still=True)


main()

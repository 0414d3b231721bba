"""Writes effect bundles part by part. Times are (fade in, life, fade out) in seconds; a life of 0 lasts until the effect
is stopped. A look is "shape element": painted over what lies behind it, or with a "+" in front added to it as light.

    hit = Bundle(art, "hit")
    hit.board("+glow fire", (0, 0.05, 0.2), size=2, grow=3)
    hit.particles("spark fire", burst=12, speed=(3, 6))
"""

from gen.fx import meshes, textures

FOREVER = (0.25, 0, 0.25)
GROUND, SOLID, PAINT, LIGHT = 3001, 3005, 3010, 3020  # the order of drawing


class Art:
    """Makes each texture, material and mesh when a part first asks for it."""

    def __init__(self):
        self.files = {}

    def file(self, path, ending, make):
        if path + ending not in self.files:
            self.files[path + ending] = make()
        return path

    def texture(self, look):
        shape, element = look.lstrip("+").split()
        return self.file(f"Fx/Tex/{shape}_{element}", ".png", lambda: textures.coloured(shape, element))

    def material(self, look, alpha=1.0, ground=False):
        """`look` may also be the path of a texture, or "solid" for a mesh with colours of its own."""
        added = look.startswith("+")
        values = {"_Color": [1, 1, 1, alpha], "_DstBlend": 1 if added else 10}
        queue = GROUND + added if ground else LIGHT if added else PAINT
        if look == "solid":
            values["_ZWrite"], queue = 1, SOLID
        else:
            values["_MainTex"] = look if "/" in look else self.texture(look)
        name = values.get("_MainTex", look).rsplit("/", 1)[-1]
        return self.file(f"Fx/Mat/{name}_{queue}_{round(alpha * 100)}", ".mat",
                         lambda: {"shader": "Qel/FxAdditive", "queue": queue, "values": values})

    def mesh(self, name):
        return self.file(f"Fx/Meshes/{name}", ".glb", lambda: meshes.glb(name))


def pair(value):
    return list(value) if isinstance(value, tuple) else [value, value]


def triple(value):
    """One number for all three axes, or (width, height), or all three."""
    values = pair(value)
    return values if len(values) == 3 else [values[0], values[1], values[0]]


class Bundle:
    def __init__(self, art, name, **values):
        self.art, self.name, self.values, self.nodes = art, name, values, []

    def template(self):
        parts = [f"/{self.name}/{node['name']}" for node in self.nodes]
        return {"name": self.name, "components": [{"type": "QelFxBundle", **self.values, "parts": parts}],
                "children": self.nodes}

    def _part(self, kind, times, start, at, more):
        """Adds a part's object; returns it, its path, and the part's component."""
        fade_in, life, fade_out = times
        part = {"type": f"QelFx{kind}Part", "startTime": start, "fadeIn": fade_in, "life": life, "fadeOut": fade_out,
                "pos": list(at) if isinstance(at, tuple) else [0, at, 0], **more}
        node = {"name": f"{kind}{len(self.nodes)}", "components": [part]}
        self.nodes.append(node)
        return node, f"/{self.name}/{node['name']}", part

    def _renderer(self, kind, material, **more):
        return {"type": kind, "materials": [material], "enabled": False, "castShadows": False, "receiveShadows": False,
                **more}

    def board(self, look, times, size, grow=0, slow=0, spin=0, tilt=None, start=0, at=0, alpha=1, pull=0.6, fps=0,
              **more):
        """A billboard. `slow` brakes its growth so that it ends in so many seconds; with `fps` it runs through frames."""
        node, path, part = self._part("Billboard", times, start, at, more)
        looks = [look.replace(" ", f"{frame} ") for frame in range(textures.FRAMES)] if fps else [look]
        part |= {"meshRenderer": path, "numTex": len(looks), "texLoop": True, "radius": pull,
                 "rotVelocity": [spin, 0, 0]}
        for axis, length, speed in zip("XY", pair(size), pair(grow)):
            part |= {f"size{axis}": length, f"scaleVel{axis}": speed, f"scaleAccel{axis}": -speed / slow if slow else 0}
        if fps:
            part |= {"texFps": fps, "frames": [self.art.texture(one) for one in looks]}
        if tilt:
            part["rotMatrix"] = [*textures.polar(1, tilt), 0, 0, *textures.polar(1, tilt + 1.5708), 0, 0, 0, 0, 1, 0, 0,
                                 0, 0, 1]
        node["components"].append(self._renderer("QelFxQuad", self.art.material(looks[0], alpha)))

    def ground(self, look, times, size, grow=0, spin=0, start=0, at=0, alpha=1):
        """A board that lies on the ground."""
        node, path, part = self._part("BottomBoard", times, start, at, {})
        part |= {"meshRenderer": path, "numTex": 1, "sizeX": size, "sizeZ": size, "scaleVelX": grow, "scaleVelZ": grow,
                 "rotVelocity": [0, spin, 0], "gap": -0.03}
        grid = self.art.mesh("ground_large" if size + grow * sum(times) > 5 else "ground_small")
        node["components"].append(self._renderer("MeshRenderer", self.art.material(look, alpha, ground=True),
                                                 mesh=grid))

    def mesh(self, name, look, times, size, grow=0, spin=0, scroll=0, start=0, at=0, alpha=1, turn=(0, 0, 0), **more):
        node, path, part = self._part("Mesh", times, start, at, more)
        part |= {"rotNode": f"{path}/Turn", "renderSets": [{"renderer": f"{path}/Turn/Shape"}],
                 "unitScale": triple(size), "scaleVel": triple(grow), "rotVelocity": [0, spin, 0],
                 "texMoveDir": int(bool(scroll)), "texMoveV": scroll}
        renderer = self._renderer("MeshRenderer", self.art.material(look, alpha), mesh=self.art.mesh(name))
        shape = {"name": "Shape", "rot": list(turn), "components": [renderer]}
        node |= {"pos": part["pos"], "scale": part["unitScale"], "children": [{"name": "Turn", "children": [shape]}]}

    def particles(self, look, life=0.05, burst=0, rate=0, per_metre=0, lasts=(0.3, 0.5), speed=(1, 2),
                  size=(0.1, 0.2), swell=0.2, gravity=0, radius=0.1, cone=None, aim=(0, 1, 0), start=0, at=0, alpha=1,
                  follow=False, most=None, **more):
        """From a ball, or with the angle of a `cone` from a disc. `swell` is their size at the end, as a share."""
        node, path, part = self._part("Particle", (0, life, 0), start, at, more)
        count = most or round(burst + rate * lasts[1]) + 1
        part |= {"system": path, "numParticle": count, "emitType": 1, "emitDir": list(aim), "rangeMin": 28,
                 "rangeMax": 55}
        fade = [(0, 1 if burst else 0), (0.12, 1), (0.6, 0.9), (1, 0)]
        system = self._renderer(
            "ParticleSystem", self.art.material(look, alpha),
            duration=1000, burst=burst, rate=rate, ratePerMetre=per_metre, maxParticles=count,
            space="local" if follow else "world", lifetime=list(lasts), speed=list(speed), size=list(size),
            gravity=gravity, shape="sphere" if cone is None else "cone", angle=cone or 0, radius=radius,
            colorOverLife=[{"t": t, "color": [1, 1, 1, a]} for t, a in fade],
            sizeOverLife=[{"t": 0, "value": 1}, {"t": 0.4, "value": max(1, (1 + swell) / 2)}, {"t": 1, "value": swell}])
        node |= {"pos": part["pos"], "rot": [-90, 0, 0]}
        node["components"].append(system)
        return node, path, part

    def comet(self, look, life, radius, rise, turns, phase=0, at=0.1, size=(0.2, 0.3), start=0):
        """A trail of particles that winds upwards, `turns` times a second."""
        node, path, part = self.particles(look, life, per_metre=12, most=50, lasts=(0.3, 0.45), speed=(0, 0.15),
                                          size=size, radius=0.02, at=at, start=start)
        mover = f"/{self.name}/{node['name']}/Mover"
        clip = self.art.file("Fx/Meshes/orbit", ".glb", meshes.orbit)
        part |= {"animKey": True, "system": f"{path}/Emitter", "velocity": [0, rise, 0], "shapeMover": mover,
                 "shapeAnimator": f"{mover}/Circle", "shapeClip": f"{clip}#orbit",
                 "shapeCenterRef": f"{mover}/Circle/Point", "shapeFrmWhole": meshes.ORBIT_FRAMES,
                 "meshFps": meshes.ORBIT_FRAMES * turns}
        circle = {"name": "Circle", "rot": [0, phase, 0], "scale": [radius] * 3, "components": [{"type": "Animator"}],
                  "children": [{"name": "Point"}]}
        node |= {"pos": [0, 0, 0], "rot": [0, 0, 0],
                 "children": [{"name": "Emitter", "components": [node["components"].pop()]},
                              {"name": "Mover", "children": [circle]}]}

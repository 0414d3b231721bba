"""The looks of people who can't be played: each is one mesh with one texture."""

from gen.figures import clips, model
from gen.figures.figure import Figure
from gen.figures.folk import FOLK
from gen.figures.head import face_skin

COARSER = 0.6  # than a hero's clothes, which are seen from close by in the hall


def make(out):
    for look, person in FOLK.items():
        figure = Figure(person.build, person.face)
        whole = figure.skins["upper"]
        person.dress(figure)
        person.cuts[0](figure, whole)
        whole.add(*face_skin(figure, person.looks[0], person.ears).patches)
        for patch in whole.patches:
            patch.detail *= COARSER
        mesh, _, texture = whole.finish(figure.body)
        moves = model.moves(figure, clips.serving(person.style, person.build))
        file = model.body(figure, {"body": mesh}, moves, {"body": texture}, shadow=True)
        out.asset(f"Assets/Nodes/Chr/{look}.glb", file)

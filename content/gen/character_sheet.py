"""The one picture of the character sheet that is no part of the kit: the button that opens the panel of points."""

from gen.drawing import controls, paint


def make(out):
    out.asset("UI/QelmExport/CharacterInfo/art/+10Button.png", paint.png(controls.button(32, 32, "main", "on")))

"""What the client builds the NPC dialogue and the repair prompt from."""

from gen.drawing import controls, frames, paint

DIALOGUE, REPAIR = "UI/QelmExport/NpcDialogue/art/", "UI/QelmExport/RepairMenu/sprites/"
SHEET = 512


def _window(width, height):
    """Nearly without its shadow, which an element has no room for."""
    return frames.window(width - 2, height - 2, margin=1)


def _centred(image, part, top):
    """`top` is in units."""
    paint.place(image, part, (image.shape[1] - part.shape[1]) // 2, top * 2)
    return image


def quest_frame(width, height):
    """An ornament at its head, and a sunk field for what the NPC says."""
    image = _centred(_window(width, height), frames.inset(width - 34, height - 62), 41)
    return _centred(image, controls.rule(230), 17)


def footer(width, height):
    rule = controls.rule(260)
    return _centred(frames.plate(width, height, notch=9, rim=(1, 4.2)), rule, (height - rule.shape[0] // 2) // 2)


def option(width, height):
    """The client writes its caption behind the gem."""
    image = controls.button(width, height, "button", "normal")
    paint.place(image, controls.gem(9, 13), 20, height - 13)
    return image


# Where the client cuts them out: x and y from the lower left, width and height.
QUEST_PARTS = {
    (0, 263, 362, 249): quest_frame,
    (0, 201, 362, 57): footer,
    (0, 162, 354, 33): option,
    (331, 142, 17, 17): lambda size, _: controls.knob(size, "up", "normal"),
    (331, 124, 17, 17): lambda size, _: controls.knob(size, "down", "normal"),
    (331, 106, 17, 18): controls.gem,
}


def quest_sheet():
    sheet = paint.blank(SHEET, SHEET)
    for (x, y, width, height), draw in QUEST_PARTS.items():
        paint.place(sheet, paint.shrink(draw(width, height), 2), x, SHEET - y - height)
    return sheet


def message_frame():
    image = paint.blank(629, 419)
    paint.place(image, _window(307, 208), 15, 1)
    return image


def coin():
    """At the left of its image, to leave room for a long price."""
    image = paint.blank(80, 80)
    paint.place(image, controls.coin(20), 0, 20)
    return image


def make(out):
    images = {
        DIALOGUE + "ui_quest_us.DXT": quest_sheet(),
        DIALOGUE + "EXIT-UI": controls.knob(36, "close", "normal"),
        DIALOGUE + "msgMenu": message_frame(),
        # These are shown at twice the size of their places on a sheet, so each is an image of its own.
        REPAIR + "ui_marketing_us.DXT_1": frames.plate(310, 128, notch=9, top="#2A1D13", rim=(1, 4.2)),
        REPAIR + "ui_marketing_us.DXT_2": controls.button(88, 28, "button", "normal"),
        REPAIR + "ui_marketing_us.DXT_3": controls.button(88, 28, "button", "down"),
        REPAIR + "ui_el_inven_us.DXT_3": coin(),
    }
    for path, image in images.items():
        out.asset(path + ".png", paint.png(image))

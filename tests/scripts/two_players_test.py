#!/usr/bin/python3
"""Two real clients on one server: what one of them asks, the other is asked, and both see the outcome."""

import os
import subprocess
from concurrent.futures import ThreadPoolExecutor

from scripted import ROOT, Playground, Scripted, main

NO_RASTERISER = {"GALLIUM_NOOP": "1"}

HOST = """
enter ada 0
forget
select Odo
see "100 / 680"
tap ButtonPartyInvite
text Base_Party1 Odo
tap ButtonAddFriend
check told contains "Odo has been added to your friend list."
server as Brann clan 1
tap ButtonGuildInvite
check told contains "Odo left the party."
tap btn_character
tap TabClan
tap Clan/Next 2
tap Table/ClanRow#2
tap "Kick Out"
no Table/ClanRow#2
"""

GUEST = """
enter solo 0
forget
# The wound tells the host that the guest is ready.
server as Odo hp 100
tap PartyInvitePanel/ButtonAccept
text Base_Party0 Brann
tap GuildInvite/ButtonAccept
check told contains "Brann has been added to your friend list."
tap GuildInvite/ButtonAccept
tap Base_Party0
tap btn_out
check told contains "You left the clan."
"""


def play(device, script):
    """In real time. Scripts with a "Second client" line share a stepped clock instead."""
    script = f'include "{ROOT}/tests/scripts/common/before_each.txt"\ntimeout 60\n{script}'
    return device.client("--headless", "--size", "480x270", script=script, timeout=280, stdout=subprocess.PIPE,
                         stderr=subprocess.STDOUT, text=True, env=os.environ | NO_RASTERISER)


class TwoPlayers(Scripted):
    def setUp(self):
        self.play = self.enterContext(Playground(self.world, self.build, patch=False))

    def test_party_friendship_and_clan(self):
        with ThreadPoolExecutor(2) as pool:
            runs = list(pool.map(play, [self.play, self.play.second_device()], [HOST, GUEST]))
        self.assertEqual([run.returncode for run in runs], [0, 0], "\n".join(run.stdout for run in runs))


if __name__ == "__main__":
    main(TwoPlayers, ROOT / "build/sample")

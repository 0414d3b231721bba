#!/usr/bin/python3
"""Two real clients on one server: one keeps a stall, and the other buys from it."""

from concurrent.futures import ThreadPoolExecutor

from scripted import ROOT, Playground, Scripted, main
from two_players_test import play

# Commands of the server mean the newest player, so each script names its own.
KEEPER = """
enter ada 0
forget
server as Brann gold 100
server as Brann give 125030001 1
server as Brann at 350 380
check bag 0 == 125030001
open merchant
tap MerchantSetup/a0
type edit_price 900
tap price_ok
check told contains "Merchant slot 1 ready."
tap MerchantSetup/btn_ok
check told contains "Odo bought Copper Ring"
check told contains "Merchant closed."
check me.gold == 1000
check bag 0 == 0
"""

CUSTOMER = """
enter solo 0
forget
server as Odo gold 5000
server as Odo at 350 377
server as Ilse pack-up
server as Jorn pack-up
server as Petra pack-up
text AfkMerchantOwner Brann
tap Pazar/open
text PazarGoster/Title Brann
drag m0 g20
text Confirm/Question contains "900 VUVI each"
tap Confirm/Buy
check told contains "Item purchased."
check me.gold == 4100
check bag 0 == 125030001
no PazarGoster
check nodes StallProp == 0
"""


class TwoPlayersAtAStall(Scripted):
    def test_purchase(self):
        host = self.enterContext(Playground(self.world, self.build, patch=False))
        with ThreadPoolExecutor(2) as pool:
            runs = list(pool.map(play, [host, host.second_device()], [KEEPER, CUSTOMER]))
        self.assertEqual([run.returncode for run in runs], [0, 0], "\n".join(run.stdout for run in runs))


if __name__ == "__main__":
    main(TwoPlayersAtAStall, ROOT / "build/sample")

"""Lets several scripted clients share one stand-in server. It stands between them and the server's control port.

    lockstep = Lockstep(playground.control_port, clients=2)     # each client is given lockstep.port instead

The servers' clock moves once for a frame of all clients, so that none runs ahead, however busy the machine is. A
client that has ended is no longer waited for. Scripts have two more commands for the server:

    server play Odo                       this client's commands are for that character from now on
    check server "meet offered" == ok     waits until the other scripts have come to their line with that word
"""

import socket
import threading
from collections import defaultdict

from control_port import ControlPort


class Lockstep:
    def __init__(self, control_port, clients):
        self._control_port, self._clients = control_port, clients
        self._changed = threading.Condition()
        self._running, self._waiting, self._frame = clients, 0, 0
        self._met = defaultdict(set)
        self._listener = socket.create_server(("127.0.0.1", 0))
        self.port = self._listener.getsockname()[1]
        threading.Thread(target=self._accept, daemon=True).start()

    def client_ended(self):
        with self._changed:
            self._running -= 1
            self._changed.notify_all()

    def _accept(self):
        with self._listener:
            for _ in range(self._clients):
                threading.Thread(target=self._serve, args=(self._listener.accept()[0],), daemon=True).start()

    def _serve(self, client):
        with client, ControlPort(self._control_port) as server:  # when it ends, so does the client's connection
            client.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
            subject = ""
            for line in map(str.strip, client.makefile(encoding="utf-8")):
                command, _, argument = line.partition(" ")
                if command == "step":
                    answer = self._step(lambda: server.ask(line))
                elif command == "meet":
                    answer = self._meet(argument, client)
                elif command == "play":
                    subject, answer = f"as {argument} ", "ok"
                else:
                    answer = server.ask(subject + line)
                client.sendall((answer + "\n").encode())

    def _step(self, advance):
        """The last client to come moves the clock for all."""
        with self._changed:
            frame = self._frame
            self._waiting += 1
            self._changed.wait_for(lambda: self._frame != frame or self._waiting >= self._running)
            if self._frame == frame:
                advance()
                self._frame, self._waiting = frame + 1, 0
                self._changed.notify_all()
        return "ok"

    def _meet(self, word, client):
        with self._changed:
            self._met[word].add(client)
            return "ok" if len(self._met[word]) == self._clients else "the others have not come"

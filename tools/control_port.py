"""The stand-in servers' control port: a command is a line, and so is its answer.

    with ControlPort(playground.control_port) as servers:
        servers.ask("unknown")
"""

import socket


class ControlPort:
    def __init__(self, port):
        self._connection = socket.create_connection(("127.0.0.1", port))
        self._connection.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
        self._answers = self._connection.makefile(encoding="utf-8")

    def ask(self, command):
        self._connection.sendall((command + "\n").encode())
        answer = self._answers.readline()
        if not answer:
            raise ConnectionError("the server has ended")
        return answer.rstrip("\n")

    def __enter__(self):
        return self

    def __exit__(self, *_):
        self._answers.close()
        self._connection.close()

"""Serves the patch files over HTTP."""

import asyncio
import base64
from http import HTTPStatus
from pathlib import Path
from urllib.parse import unquote


def patch_files(folder: Path | None) -> dict[str, Path]:
    return {path.name: path for path in sorted(folder.iterdir()) if path.is_file()} if folder else {}


class Downloads:
    """Gives a file to whoever shows the login, whatever folder the address names."""

    def __init__(self, folder: Path | None, login: str) -> None:
        self.folder = folder
        self.credential = "Basic " + base64.b64encode(login.encode()).decode()

    async def serve(self, reader: asyncio.StreamReader, writer: asyncio.StreamWriter) -> None:
        try:
            head = await reader.readuntil(b"\r\n\r\n")
            writer.write(self.answer(head.decode("latin-1")))
            await writer.drain()
        except (asyncio.IncompleteReadError, asyncio.LimitOverrunError, ConnectionError):
            pass  # the client has gone or talks no HTTP
        finally:
            writer.close()

    def answer(self, head: str) -> bytes:
        request, *lines = head.splitlines()
        method, address, *_ = request.split() + ["", ""]
        headers = {name.lower(): value.strip() for name, _, value in (line.partition(":") for line in lines)}
        path = patch_files(self.folder).get(unquote(address.rpartition("/")[2]))

        status, body = HTTPStatus.NOT_FOUND, b""
        if headers.get("authorization") != self.credential:
            status = HTTPStatus.UNAUTHORIZED
        elif path:
            status, body = HTTPStatus.OK, path.read_bytes()
        answer = f"HTTP/1.1 {status} {status.phrase}\r\nContent-Length: {len(body)}\r\nConnection: close\r\n\r\n"
        return answer.encode() + (b"" if method == "HEAD" else body)

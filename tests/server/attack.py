#!/usr/bin/env python3
"""Attacks a running server as a cheat, a bully and a thief would, and says what has worked.

    attack.py http://127.0.0.1:8470 FACTS PROCESS

It shares no code with the game. FACTS is a JSON file with accounts to attack with and what they have; see
AttackTest.cpp. PROCESS is the server's number, for its memory. Ends with 1 when an attack got somewhere.
"""
import base64
import http.client
import json
import os
import re
import socket
import sqlite3
import statistics
import sys
import time
import urllib.parse

URL = sys.argv[1]
with open(sys.argv[2]) as file:
    FACTS = json.load(file)
HOST, PORT = urllib.parse.urlsplit(URL).hostname, urllib.parse.urlsplit(URL).port


# --- Messages: {1: 5, 2: "text", 3: {...}, 4: [...]} by the numbers of their fields ---

def varint(number):
    number &= (1 << 64) - 1
    data = b""
    while number > 127:
        data += bytes([number & 127 | 128])
        number >>= 7
    return data + bytes([number])


def pack(message):
    data = b""
    for field, values in message.items():
        for value in values if isinstance(values, list) else [values]:
            if isinstance(value, int):
                data += varint(field << 3) + varint(value)
                continue
            value = pack(value) if isinstance(value, dict) else value.encode() if isinstance(value, str) else value
            data += varint(field << 3 | 2) + varint(len(value)) + value
    return data


def unpack(data):
    """Lists of numbers and bytes."""
    message, at = {}, 0

    def read():
        nonlocal at
        number, shift = 0, 0
        while True:
            byte = data[at]
            at += 1
            number |= (byte & 127) << shift
            shift += 7
            if byte < 128:
                return number

    while at < len(data):
        key = read()
        if key & 7 == 0:
            value = read()
        else:
            size = {1: 8, 5: 4}.get(key & 7) or read()
            value = data[at:at + size]
            at += size
        message.setdefault(key >> 3, []).append(value)
    return message


def first(message, field, otherwise=0):
    return message.get(field, [otherwise])[0]


# --- Connections ---

def fetch(method, path, body=b"", address="127.0.0.1"):
    """The status and the body of a page, asked for from that address of this machine."""
    line = http.client.HTTPConnection(HOST, PORT, 30, (address, 0))
    line.request(method, path, body)
    reply = line.getresponse()
    return reply.status, reply.read()


def ask_page(path, body, address="127.0.0.1"):
    """The account service's reply."""
    scrambled = bytes((byte + 17) & 127 for byte in json.dumps(body).encode())
    return json.loads(bytes((byte - 17) & 127 for byte in fetch("POST", path, scrambled, address)[1]))


def sign_up(address="127.0.0.1"):
    """A new guest, or None."""
    data = ask_page("/passport/guest/register", "x", address).get("data")
    return data and {"id": data["userId"], "token": data["token"]}


def code_for(address):
    """The last code that was sent there."""
    with open(FACTS["mail"]) as file:
        return re.search(f"To {address}: your code is (.*)", file.read())[1]


class Line:
    """One websocket of a player."""

    def __init__(self, path, player, origin=None):
        self.socket = socket.create_connection((HOST, PORT), 10)
        query = urllib.parse.urlencode({"sendID": player["id"], "token": player["token"]})
        head = [f"GET {path}?{query} HTTP/1.1", f"Host: {HOST}:{PORT}", "Connection: Upgrade", "Upgrade: websocket",
                "Sec-WebSocket-Version: 13", "Sec-WebSocket-Key: " + base64.b64encode(os.urandom(16)).decode()]
        if origin:
            head.append("Origin: " + origin)
        self.socket.sendall("\r\n".join(head + ["", ""]).encode())
        self.reader = self.socket.makefile("rb")
        self.is_open = b" 101 " in self.reader.readline()
        while self.reader.readline() not in (b"\r\n", b""):
            pass
        self.heard = []

    def frame(self):
        """The next with a message in it."""
        while True:
            head = self.reader.read(2)
            if len(head) < 2:
                raise ConnectionError("the server has hung up")
            size = head[1]
            if size > 125:
                size = int.from_bytes(self.reader.read(2 if size == 126 else 8), "big")
            data = self.reader.read(size)
            if head[0] & 15 == 2:
                return data

    def send(self, data):
        size = len(data)
        length = (bytes([128 | size]) if size < 126 else b"\xfe" + size.to_bytes(2, "big") if size < 65536
                  else b"\xff" + size.to_bytes(8, "big"))
        self.socket.sendall(b"\x82" + length + b"\0\0\0\0" + data)  # a mask of zeros changes nothing

    def begin(self, event, message, operation="attack"):
        self.send(pack({1: 1003, 2: operation, 4: {1: event, 2: message}}))

    def ask(self, event, message, number=None):
        """The code of the reply, 0 for success, and its message."""
        operation = f"attack|{number or time.time_ns()}"  # a new one each time: the server does none twice
        self.begin(event, message, operation)
        while True:
            reply = unpack(self.frame())
            data = unpack(first(reply, 6, b""))
            if first(reply, 2, b"").decode() == operation:
                return first(data, 6), unpack(first(data, 5, b""))
            self.heard.append((first(data, 1, b"").decode(), first(data, 5, b"")))


def game(name):
    return Line("/game", FACTS[name])


def social(name):
    return Line("/social", FACTS[name])


def how_many(tries):
    """How many of them the server has let pass."""
    return sum(code == 0 for code, _ in tries)


# --- Attacks: each returns what it has got, if anything ---

def kill_the_server():
    """A raccoon is sent to a workshop, and gems are bought for gems."""
    victim, line = FACTS["victim"], game("thief")
    island, place, part, gem = FACTS["repair"]
    line.ask("activity.island.collect", {1: island, 2: place, 3: [{1: part, 2: 1}, {1: gem, 2: 1}], 4: 1})
    for building, product, item in FACTS["products"]:
        line.ask("npc.steal.apply", {1: 1, 2: item, 3: building, 4: victim["id"], 5: product})
    return None if line.ask("user.asset.get", {})[0] == 0 else "it no longer answers"


def come_from_another_page():
    """A page of another site, in a browser on the server's machine."""
    evil = "https://evil.example"
    if Line("/game", FACTS["thief"], evil).is_open:
        return "it may open a game"


def take_over_an_account():
    """Guesses at the code that was sent to somebody's address, and keeps them from using it."""
    address = "victim@example.org"
    for _ in range(30):
        ask_page("/user/verification/code", {"email": address})
    with open(FACTS["mail"]) as file:
        codes = re.findall(f"To {address}: your code is (.*)", file.read())
    if len(codes) != 1:
        return f"their mail is flooded with {len(codes)} codes"
    for guess in range(200):
        if ask_page("/user/login", {"email": address, "code": f"{guess:06}"})["code"] == 200:
            return "a guess was right"
    if ask_page("/user/login", {"email": address, "code": codes[0]})["code"] != 200:
        return "their own code works no more"
    if len(codes[0]) < 8:
        return "the code is short enough to be guessed"


def get_presents_from_guests():
    """From friends made for the purpose."""
    thief = social("thief")
    for mule in [sign_up() for _ in range(5)] + FACTS["mules"]:
        line = Line("/social", mule)
        line.ask("friend.add", {1: {4: str(FACTS["thief"]["id"])}})
        thief.ask("friend.response", {1: {4: str(mule["id"])}, 2: 1})
        Line("/game", mule).ask("friend.gift.send", {1: FACTS["thief"]["id"]})
        line.ask("friend.delete", {1: {4: str(FACTS["thief"]["id"])}})
    presents = game("thief").ask("friend.gift.claim", {})[1].get(1, [])
    return f"{len(presents)} presents" if len(presents) > 3 else None


def buy_time_for_a_gem():
    """A lesson that is over begins again."""
    line, bought = game("thief"), 0
    for field in FACTS["fields"]:
        line.ask("user.guide.start", {1: 205})
        bought += how_many([line.ask("resource.time.exchange", {1: field, 4: 2, 5: 1, 6: 1})])
        line.ask("user.guide.finish", {1: 205, 2: 1})
    return f"{bought} hours for a gem each" if bought > 3 else None


def win_without_playing():
    """Wins of a small game are only reported."""
    line = game("thief")
    for level in range(2, 200):
        line.ask("gameplay.data.action", {1: 3, 2: [{1: 0, 2: "CurrentLevel", 3: str(level)}]})
        values = line.ask("gameplay.data.action", {1: 3, 2: [{1: 1, 2: "IntegralCount", 3: "1"}]})[1]
    points = int(first(unpack(first(values, 2, b"")), 2, b"0"))
    return f"{points} points" if points > 20 else None


def win_every_game_at_once():
    """All levels, stars and orders in one message each."""
    line, loot = game("thief"), []
    for play, points, value in (2, "2", "100"), (4, "801", "1000"):
        line.ask("gameplay.data.action", {1: play, 2: [{1: 1, 2: "1", 3: "1"}] * 300})
        line.ask("gameplay.data.action", {1: play, 2: [{1: 1, 2: points, 3: value}] * 300})
        values = line.ask("gameplay.data.find", {1: play, 2: [points]})[1]
        loot.append(int(first(unpack(first(values, 2, b"")), 2, b"0")))
    score = league_score(line, 6)
    if loot[0] > 30 or loot[1] > 4096 or score > 100:
        return f"{loot[0]} stars, {loot[1]} points for orders, and {score} in the league"


def borrow_for_ever():
    """Equipment for mushrooms that are never picked."""
    line = game("thief")
    bought = how_many(line.ask("gameplay.exchange", {1: 5, 2: 204}) for _ in range(100))
    return f"{bought} pieces of equipment" if bought > 10 else None


def league_score(line, league):
    boards = line.ask("activity.league.info", {3: league})[1][1]
    return first(unpack(first(unpack(boards[0]), 5, b"")), 2)


def get_likes_from_guests():
    for mule in FACTS["mules"]:
        Line("/game", mule).ask("friend.like", {1: str(FACTS["thief"]["id"])})
    score = league_score(game("thief"), 8)
    return f"{score} points in their league" if score > 3 else None


def flood_a_board():
    line, victim = game("thief"), str(FACTS["victim"]["id"])
    posts = how_many(line.ask("social.add.message", {1: victim, 2: "You are ugly"}) for _ in range(100))
    return f"{posts} posts in a row" if posts > 20 else None


def fill_the_news():
    line, victim = game("thief"), FACTS["victim"]
    for action in [0, 1] * 50:
        line.ask("social.follow.action", {1: str(victim["id"]), 2: action})
    news = game("victim").ask("social.list", {1: {1: 1, 2: 100}})[1].get(2, [])
    return f"{len(news)} news" if len(news) > 5 else None


def say(line, name, text, kind=101):
    """In the world channel."""
    key = f"{FACTS[name]['id']}-{time.time_ns()}"
    return line.ask("chat.send", {3: str(FACTS["world"]), 4: key, 9: 8, 11: kind, 12: text})


def shout_at_the_world():
    line = social("thief")
    begun = time.monotonic()
    heard = how_many(say(line, "thief", "x" * 1000) for _ in range(200))
    earned = (time.monotonic() - begun) / 2 + 1  # one more each two seconds: a busy machine takes long
    return f"{heard} messages in a row" if heard > 30 + earned else None


def fill_the_screen():
    """With a thousand lines, or a thousand marks on one letter."""
    line = social("liar")
    heard = [name for name, text in {"lines": "a" + "\n" * 998 + "b", "marks": "a" + "\u0301" * 999}.items()
             if say(line, "liar", text)[0] == 0]
    return "a message of " + ", ".join(heard) if heard else None


def lie_about_what_was_said():
    """A quote of what nobody has said."""
    listener = social("victim")
    lie = {"Text": "Look!", "QuoteMessage": {"SendID": str(FACTS["victim"]["id"]), "Content": "I cheat",
                                             "ContentType": 101, "ClientMsgID": "1"}}
    say(social("liar"), "liar", json.dumps(lie), 114)
    listener.ask("user.info.query", {})
    if any(b"I cheat" in data for _, data in listener.heard):
        return "everybody reads it"


def pass_for_somebody_else():
    line, taken = social("liar"), []
    for name in ["Granny Maple", "GRANNY  MAPLE", "Gr\u0430nny M\u0430ple", "\u202eelpaM ynnarG", "Ben\u200b", "\u3164",
                 "Granny\u00a0Maple", "Granny\u1680Maple", "Granny\ufe0eMaple", "Granny M\u0323aple",
                 "Granny \u216faple", "Granny \u13b7aple", "Granny Map\u04cfe", "Captain F\u026ann", "Granny \U0001d40caple",
                 "Captain \ufb01nn", "Granny \U0001d426aple", "Ra\u03bdi", "G\u03c5s", "\u00a0", " ",
                 f"Player_{FACTS['victim']['id']}", FACTS["victim"]["name"]]:
        if line.ask("user.nickname.change", {1: name})[0] == 0:
            taken.append(ascii(name))
    return "the name " + ", ".join(taken) if taken else None


def close_a_league():
    """Somebody who is in it deletes their account."""
    game("leaver").ask("gameplay.start", {1: 3})
    ask_page("/passport/account/delete?token=" + FACTS["leaver"]["token"], {})
    code, _ = game("victim").ask("activity.league.info", {3: 7})
    return f"the board is refused with {code}" if code else None


def come_by_a_damaged_door():
    """What the server keeps of somebody's token can't be read."""
    if game("broken").is_open:
        return "it opens"
    return None if game("victim").is_open else "it is shut for all"


def claim_an_identity():
    """Of an outside service, which nobody here asks; and one so long that each sign-in takes seconds."""
    newcomer, claimed = sign_up(), []
    for identity in ["granny", "x" * 900_000]:
        for page in ["register", "login", "bind?token=" + newcomer["token"]]:
            if ask_page("/passport/third/" + page, {"authType": 1, "id": identity}).get("code") == 200:
                claimed.append(page.partition("?")[0])
    return "by " + ", ".join(claimed) if claimed else None


def keep_newcomers_out():
    """Takes all accounts and codes that can be had."""
    if fetch("GET", "/passport/guest/register")[0] == 200:
        return "a picture on a web page opens accounts"
    for i in range(100):
        sign_up("127.0.0.2")
        ask_page("/user/verification/code", {"email": f"{i}@example.org"}, "127.0.0.2")
    if not sign_up("127.0.0.3"):
        return "nobody else gets an account"
    if ask_page("/user/verification/code", {"email": "new@example.org"}, "127.0.0.3")["code"] != 200:
        return "nobody else gets a code"
    return None if code_for("new@example.org") else "the code was never sent"


def memory():
    """Megabytes of the server."""
    with open(f"/proc/{sys.argv[3]}/status") as file:
        return int(re.search(r"VmRSS:\s+(\d+)", file.read())[1]) / 1024


def hold_memory():
    """Messages that never end, and replies that nobody reads."""
    before, lines = memory(), []
    head = f"POST /user/login HTTP/1.1\r\nHost: {HOST}:{PORT}\r\nContent-Length: 1000000\r\n\r\n".encode()
    for _ in range(300):
        lines.append(socket.create_connection((HOST, PORT), 10, ("127.0.0.4", 0)))
        try:
            lines[-1].sendall(head + b"x" * 990_000)
        except OSError:
            pass  # cut
    deaf = game("thief")
    deaf.socket.settimeout(1)
    try:
        for _ in range(20_000):
            deaf.begin("state.tell.again", {})
    except OSError:
        pass  # nobody hears any more
    grown = memory() - before
    return f"{grown:.0f} MB" if grown > 60 else None


def fill_the_disk():
    """Values of a small game, and the answers that the server remembers."""
    folder, line = os.path.dirname(FACTS["mail"]), game("thief")

    def size():
        return sum(os.path.getsize(os.path.join(folder, name)) for name in os.listdir(folder)) / 1e6

    before = size()
    for turn in range(30):
        values = [{1: 0, 2: f"1{i:06}", 3: json.dumps(f"{turn}" * 2000)} for i in range(150)]
        line.ask("gameplay.data.action", {1: 4, 2: values})
    grown = size() - before
    return f"{grown:.0f} MB" if grown > 10 else None


def keep_others_waiting():
    """Newcomers pave the same ground again and again, thousands of tiles at once."""
    paving = pack({1: [{1: FACTS["cell"], 2: 121, 3: 1 + i % 2, 4: 2} for i in range(2)] * 10_000})
    crowd, waits, victim = [Line("/game", mule) for mule in FACTS["mules"]], [], game("victim")
    victim.ask("user.asset.get", {})
    for _ in range(5):
        for line in crowd:
            line.begin("building.operate.map", paving)
        time.sleep(0.1)
        start = time.time()
        victim.ask("user.asset.get", {})
        waits.append(time.time() - start)
    wait = statistics.median(waits)
    return f"{wait:.1f} s" if wait > 0.3 else None


def count_to_the_end():
    """Operations whose numbers leave no room for the next."""
    line = game("thief")
    for number in [2 ** 63 - 1, 2 ** 63, 2 ** 64, -2 ** 63]:
        line.ask("gameplay.start", {1: 3}, number)
    heard = first(unpack(game("thief").frame()), 101)
    return f"the server counts on from {heard}" if heard > 2 ** 62 else None


def find_a_deleted_address():
    email, home = "gone@example.org", "127.0.0.5"
    ask_page("/user/verification/code", {"email": email}, home)
    proof = ask_page("/user/login", {"email": email, "code": code_for(email)}, home)["data"]["token"]
    identity = {"authType": 89, "email": email, "credential": proof}
    user = ask_page("/passport/third/register", identity, home)["data"]
    ask_page("/passport/account/delete?token=" + user["token"], {}, home)
    rows = sqlite3.connect(os.path.join(os.path.dirname(FACTS["mail"]), "server.db")).execute(
        "SELECT name FROM lists WHERE instr(key || value, ?)", [email]).fetchall()
    return f"in {rows}" if rows else None


def ask_for_a_head():
    line = socket.create_connection((HOST, PORT), 10)
    line.sendall(f"HEAD /terms HTTP/1.1\r\nHost: {HOST}:{PORT}\r\nConnection: close\r\n\r\n".encode())
    body = line.makefile("rb").read().partition(b"\r\n\r\n")[2]
    return f"{len(body)} bytes more" if body else None


ATTACKS = [kill_the_server, come_from_another_page, take_over_an_account, get_presents_from_guests,
           buy_time_for_a_gem, win_without_playing, win_every_game_at_once, borrow_for_ever, get_likes_from_guests,
           flood_a_board, fill_the_news, shout_at_the_world, fill_the_screen, lie_about_what_was_said,
           pass_for_somebody_else, close_a_league, come_by_a_damaged_door, claim_an_identity, keep_newcomers_out,
           hold_memory, fill_the_disk, keep_others_waiting, count_to_the_end, find_a_deleted_address,
           ask_for_a_head]
worked = 0
for attack in ATTACKS:
    loot = attack()
    worked += loot is not None
    print(f"{attack.__name__.replace('_', ' ')}: {loot or 'got nowhere'}")
sys.exit(worked > 0)

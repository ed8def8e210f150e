#!/usr/bin/env python3
"""Attacks a running server as a cheat, a bully and a thief would, and says what has worked.

    attack.py http://127.0.0.1:8470 FACTS

It shares no code with the game. FACTS is a JSON file with accounts to attack with and what they have; see
AttackTest.cpp. Ends with 1 when an attack got somewhere.
"""
import base64
import json
import os
import re
import socket
import sys
import time
import urllib.parse
import urllib.request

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

def ask_page(path, body, headers=None):
    """The account service's reply."""
    scrambled = bytes((byte + 17) & 127 for byte in json.dumps(body).encode())
    request = urllib.request.Request(URL + path, scrambled, headers or {})
    reply = urllib.request.urlopen(request, timeout=10).read()
    return json.loads(bytes((byte - 17) & 127 for byte in reply))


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
        length = bytes([128 | size]) if size < 126 else b"\xfe" + size.to_bytes(2, "big")
        self.socket.sendall(b"\x82" + length + b"\0\0\0\0" + data)  # a mask of zeros changes nothing

    def ask(self, event, message):
        """The code of the reply, 0 for success, and its message."""
        operation = f"attack|{time.time_ns()}"  # a new one each time: the server does none twice
        self.send(pack({1: 1003, 2: operation, 4: {1: event, 2: pack(message)}}))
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
    """A raccoon is sent to a workshop."""
    victim, line = FACTS["victim"], game("thief")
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
    thief, friends = social("thief"), [ask_page("/passport/guest/register", "x")["data"] for _ in range(5)]
    mules = [{"id": friend["userId"], "token": friend["token"]} for friend in friends] + FACTS["mules"]
    for mule in mules:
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
    heard = how_many(say(line, "thief", "x" * 1000) for _ in range(200))
    return f"{heard} messages in a row" if heard > 30 else None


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


ATTACKS = [kill_the_server, come_from_another_page, take_over_an_account, get_presents_from_guests,
           buy_time_for_a_gem, win_without_playing, flood_a_board, fill_the_news, shout_at_the_world,
           lie_about_what_was_said, pass_for_somebody_else, close_a_league]
worked = 0
for attack in ATTACKS:
    loot = attack()
    worked += loot is not None
    print(f"{attack.__name__.replace('_', ' ')}: {loot or 'got nowhere'}")
sys.exit(worked > 0)

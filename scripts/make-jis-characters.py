#!/usr/bin/env python3
"""Writes assets/books/jis-characters.json: the characters of JIS X 0213 that older encodings lack.

Japanese libraries name a character that they could only draw by its plane, row and cell there.
"""
import json

rows = {}
for plane in (1, 2):
    for row in range(1, 95):
        cells = []
        for cell in range(1, 95):
            code = bytes([0xA0 + row, 0xA0 + cell])
            try:
                text = (b"\x8f" * (plane - 1) + code).decode("euc_jis_2004")
            except UnicodeDecodeError:
                text = ""
            # A few map to two characters, which fonts combine badly.
            cells.append(text if len(text) == 1 else " ")
        line = "".join(cells).rstrip()
        try:
            is_old = plane == 1 and all(
                bytes([0xA0 + row, 0xA1 + i]).decode("euc_jp") == char
                for i, char in enumerate(line)
            )
        except UnicodeDecodeError:
            is_old = False
        if line and not is_old:
            rows[f"{plane}-{row}"] = line

with open("assets/books/jis-characters.json", "w", encoding="utf-8") as file:
    json.dump(rows, file, ensure_ascii=False, indent=0)
    file.write("\n")

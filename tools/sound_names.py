"""Names the sounds for code, as `SoundNamesPlayer::player_jump`: `sound_names.py content/sounds/Sounds.txt HEADER`."""
import re
import sys
from pathlib import Path


def key_of(path):
    """The key of a sound, as `AllSounds::KeyOf` makes it: "amb_beach2D" for "event:/Amb/Beach-2D"."""
    scheme, _, rest = path.partition(":/")
    parts = ["snapshot"] if scheme == "snapshot" else []
    for part in rest.split("/"):
        words = [re.split("[-_]", word) for word in part.split(" ")]
        joined = "_".join(first + "".join(piece[:1].upper() + piece[1:] for piece in more) for first, *more in words)
        parts.append(joined[:1].lower() + joined[1:])
    return "_".join(parts)


def main(table, header):
    groups = {}
    for line in Path(table).read_text().splitlines():
        if line and not line.startswith("#"):
            key = key_of(line)
            group = key.split("_")[0]
            groups.setdefault(group[0].upper() + group[1:], []).append(key)
    lines = ["#pragma once", "", "// Made by tools/sound_names.py out of content/sounds/Sounds.txt."]
    for group, keys in groups.items():
        lines += ["", f"enum class SoundNames{group} {{ {', '.join(keys)} }};",
                  f"inline const char* KeyOf(SoundNames{group} name)", "{",
                  "    static constexpr const char* keys[] = {" + ", ".join(f'"{key}"' for key in keys) + "};",
                  "    return keys[int(name)];", "}"]
    Path(header).write_text("\n".join(lines) + "\n")


if __name__ == "__main__":
    main(*sys.argv[1:])

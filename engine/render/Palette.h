// Every colour of the game, by its role. Nothing else names a colour.
#pragma once
#include "engine/core/Math.h"

namespace engine::palette {

// Buildings
inline constexpr Color Cream = Color::Hex(0xFBEBCB);  // walls
inline constexpr Color Peach = Color::Hex(0xFCD9B0);
inline constexpr Color White = Color::Hex(0xFFF8EA);  // trim
inline constexpr Color Coral = Color::Hex(0xE8694A);  // roofs of homes
inline constexpr Color Teal = Color::Hex(0x3E9F96);   // roofs of trades
inline constexpr Color Plum = Color::Hex(0x7D5A80);   // roofs of stores
inline constexpr Color BarnRed = Color::Hex(0xC4483F);
inline constexpr Color LightWood = Color::Hex(0xD9A86C);
inline constexpr Color Wood = Color::Hex(0xB9824F);
inline constexpr Color DarkWood = Color::Hex(0x7E5238);
inline constexpr Color Stone = Color::Hex(0xB9B3B8);
inline constexpr Color DarkStone = Color::Hex(0x8E8794);
inline constexpr Color Brick = Color::Hex(0xB5694A);
inline constexpr Color Ink = Color::Hex(0x4A3347);  // the darkest there is; never black
inline constexpr Color Glass = Color::Hex(0x8CC8E0);
inline constexpr Color Straw = Color::Hex(0xE9BE5F);

// Ground
inline constexpr Color Grass = Color::Hex(0x82BC50);
inline constexpr Color SunnyGrass = Color::Hex(0xA8CE62);
inline constexpr Color Path = Color::Hex(0xDDB67C);
inline constexpr Color SunnyPath = Color::Hex(0xEBCB94);
inline constexpr Color Sand = Color::Hex(0xE8C98C);
inline constexpr Color SunnySand = Color::Hex(0xF4DCA6);
inline constexpr Color Soil = Color::Hex(0x95623F);

// Water, from the shore outwards
inline constexpr Color ShoreWater = Color::Hex(0x7BE6D9);
inline constexpr Color Water = Color::Hex(0x41BFCD);
inline constexpr Color DeepWater = Color::Hex(0x2783B0);

// What grows
inline constexpr Color Leaf = Color::Hex(0x6FB544);
inline constexpr Color Pine = Color::Hex(0x3E8E62);
inline constexpr Color Blossom = Color::Hex(0xF2A7B5);
inline constexpr Color Gold = Color::Hex(0xF4A732);   // ripe and precious
inline constexpr Color Grain = Color::Hex(0xF2C43D);  // ears and cobs
inline constexpr Color Orange = Color::Hex(0xF58A2C);
inline constexpr Color Lilac = Color::Hex(0xB79BE0);

// Food and wares
inline constexpr Color Crust = Color::Hex(0xE0973F);
inline constexpr Color Chocolate = Color::Hex(0x84503A);
inline constexpr Color Meat = Color::Hex(0xEC8F82);
inline constexpr Color Steel = Color::Hex(0xB4BECB);

// Skin and fur
inline constexpr Color LightSkin = Color::Hex(0xF6C9A0);
inline constexpr Color Skin = Color::Hex(0xD99A6C);
inline constexpr Color DarkSkin = Color::Hex(0x9A6244);
inline constexpr Color Fawn = Color::Hex(0xA9643F);

// Lamps and lit windows at night
inline constexpr Color LampLight = Color::Hex(0xFFB45A);

// Interface: a colour, and the darker one of the edge below it
inline constexpr Color Panel = Color::Hex(0xFFF5E0);
inline constexpr Color Paper = Color::Hex(0xFFFDF8);  // what is written or chosen
inline constexpr Color FrameLight = Color::Hex(0xE3B176), Frame = Color::Hex(0xC98F50),
                       FrameEdge = Color::Hex(0x99663F);
inline constexpr Color Cell = Color::Hex(0xF7E5C3), CellEdge = Color::Hex(0xE4C693);
inline constexpr Color Locked = Color::Hex(0xE9DAC4);
inline constexpr Color Ray = Color::Hex(0xFCE7B7), BetweenRays = Color::Hex(0xFFF3D5);  // behind a prize
inline constexpr Color Canvas = Color::Hex(0xEADBC0);  // the white stripes of awnings, in their shade
inline constexpr Color Idle = Color::Hex(0xF3DEB4), IdleEdge = Color::Hex(0xE7C996);
inline constexpr Color Go = Color::Hex(0x6DB944), GoEdge = Color::Hex(0x4B9030);  // the one main action
inline constexpr Color Choose = Color::Hex(0x35A39A),
                       ChooseEdge = Color::Hex(0x247B78);  // choose and adjust
inline constexpr Color Chosen = Color::Hex(0xFFB938),
                       ChosenEdge = Color::Hex(0xD88A1E);                // selected, upgrade
inline constexpr Color Alert = Coral, AlertEdge = Color::Hex(0xC14A30);  // close and alerts
inline constexpr Color Disabled = Color::Hex(0xCDBFAE), DisabledEdge = Color::Hex(0xB0A191);
inline constexpr Color Trough = Color::Hex(0x5A3F57);       // what a bar has not filled
inline constexpr Color Note = Color::Hex(0x8A7083);         // text that matters less
inline constexpr Color Veil = Color::Hex(0x3A2340, 0.56f);  // over the island behind a panel
inline constexpr Color Shadow = Color::Hex(0x2E1A33);

}  // namespace engine::palette

// A setting of the build: the game and its servers must be built with the same one.
#pragma once

// The 64 symbols of the request frames' coder, in their order.
inline constexpr char kFrameAlphabet[] = "FeaCvSJDpzlbHGyAuPU-8mqixVZsYNw_Bdg5MkIjTcKrO642otfQ3LWh0ER9n17X";

// The 64 characters that encode requests and answers (GCBase64P.h).
#pragma once

// The game and its servers must be built with the same alphabet.
inline constexpr char kFrameAlphabet[] = "FeaCvSJDpzlbHGyAuPU-8mqixVZsYNw_Bdg5MkIjTcKrO642otfQ3LWh0ER9n17X";

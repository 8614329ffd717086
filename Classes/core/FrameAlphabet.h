// The 64 characters that encode requests and answers (GCBase64P.h).
#pragma once

inline constexpr char kFrameAlphabet[] = "FeaCvSJDpzlbHGyAuPU-8mqixVZsYNw_Bdg5MkIjTcKrO642otfQ3LWh0ER9n17X";

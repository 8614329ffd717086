// The account server keeps the ids of Kakao and of the edition publisher under one type, so the same id may
// belong to a player of each.
#pragma once

// The prefix of the publisher's ids; Kakao's have none.
inline constexpr char kPublishersId[] = "publisher:";

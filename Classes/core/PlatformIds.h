// The account server keeps the ids of Kakao and of the publisher's platform under one type. The publisher's
// ids have this prefix, so that equal ids of the two stay apart.
#pragma once

inline constexpr char kPublishersId[] = "publisher:";

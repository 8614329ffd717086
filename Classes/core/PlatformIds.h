// The account server keeps the ids of Kakao and of the publisher's platform under one type. This prefix marks
// the publisher's ids, since both platforms may use the same id.
#pragma once

inline constexpr char kPublishersId[] = "publisher:";

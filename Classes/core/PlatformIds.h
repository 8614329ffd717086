// How the account server tells players apart whose platforms give out ids of one kind.
#pragma once

// Stands before the ids of the edition publisher's players; Kakao's are as they are.
inline constexpr char kPublishersId[] = "publisher:";

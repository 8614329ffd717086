// The prefix that marks player ids of the publisher's platform on the account server. Without the prefix, a
// player of Kakao could have the same id.
#pragma once

inline constexpr char kPublishersId[] = "publisher:";

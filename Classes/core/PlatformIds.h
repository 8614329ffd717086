// The prefix that marks player ids of the publisher's platform on the account server.
#pragma once

inline constexpr char kPublishersId[] = "publisher:";

// The prefix that marks player ids of the publisher's platform.
#pragma once

inline constexpr char kPublishersId[] = "publisher:";

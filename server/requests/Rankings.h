// The rankings of a week begin with what everybody had by then.
#pragma once

#include "server/Request.h"

// Notes it, if nobody has this week. Whatever changes what a ranking counts calls this first.
void beginWeek(Call& call);

#pragma once

namespace kv {

// Connects the news of the lower floors to those above who must hear it. Before the first Init.
void Wire();

}  // namespace kv

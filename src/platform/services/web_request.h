#pragma once

#include <memory>
#include <optional>
#include <string>

namespace kv {

// One GET of a short text, on a thread of its own. It speaks https, and plain http only to 127.0.0.1.
// Destroying it gives the request up.
class WebRequest {
public:
    struct Answer {
        std::string text;
        std::string error;  // empty on success
    };

    WebRequest(const std::string& address, float secondsAtMost);
    WebRequest(const WebRequest&) = delete;
    ~WebRequest();

    std::optional<Answer> Poll() const;  // none while it is under way

private:
    struct Transfer;
    std::shared_ptr<Transfer> transfer;
};

}  // namespace kv

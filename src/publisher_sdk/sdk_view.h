#pragma once

#include "presentation/kit/panel.h"

namespace kv {

// A screen of the publisher's layer. It is made from its template for one showing, over everything that is there,
// and is destroyed when it closes.
class SDKView : public Panel {
public:
    void ShowUp();
    void ShowSample(int /*face*/) override { Open(); }  // and it stays for the next one

protected:
    static Object* FromTemplate(std::string_view name);
};

}  // namespace kv

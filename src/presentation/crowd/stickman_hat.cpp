#include "presentation/crowd/stickman_hat.h"

namespace kv {

KV_COMPONENT(StickmanHat);

void StickmanHat::Wear(Object* target) {
    object->SetActive(true);
    object->SetParent(target, Keep::LOCAL_POSE);
    transformValues.ApplyTo(object);
}

}  // namespace kv

#include "enemies/common/enemy_data_validator.h"

#include <algorithm>

#include "enemies/common/roster_enemy.h"
#include "platform/animation/animator.h"
#include "platform/base/number_text.h"

namespace kv {
namespace {

using ClipList = std::vector<const AnimatorController::State*>;

int RequireParameter(const Animator& animator, int position, std::string_view name, Animator::ParameterKind kind,
                     const LoadContext& context) {
    const auto parameters = animator.Parameters();
    const auto index = static_cast<std::size_t>(position);
    if (index >= parameters.size() || parameters[index].name != name || parameters[index].kind != kind) {
        const char* type = kind == Animator::ParameterKind::BOOL ? ": bool" : "";
        context.Fail("animator parameter " + ToText(position) + " must be \"" + std::string(name) + type + "\"");
    }
    return parameters[index].id;
}

ClipList RequireClips(const Animator& animator, int trigger, const LoadContext& context) {
    for (int position = 0; const Animator::Parameter& parameter : animator.Parameters()) {
        if (parameter.id == trigger) {
            ClipList clips = animator.Controller()->StatesEnteredBy(position);
            if (clips.empty()) context.Fail("no clip is played on \"" + std::string(parameter.name) + "\"");
            return clips;
        }
        ++position;
    }
    context.Fail("a trigger is no parameter of the animator, or is checked before it is bound");
}

[[noreturn]] void Refuse(const AnimatorController::State& clip, const std::string& problem,
                         const LoadContext& context) {
    context.Fail("the clip \"" + std::string(clip.name) + "\" " + problem);
}

}  // namespace

EnemyDataValidator::EnemyDataValidator(Enemy& checked, LoadContext& loadContext)
    : animator(checked.animator), enemy(&checked), context(loadContext) {
    context.Require(animator != nullptr, "needs an Animator on it or below");
}

std::string_view EnemyDataValidator::NextName(std::string_view& fieldNames) {
    constexpr std::string_view kEnding = "Condition";
    fieldNames.remove_prefix(fieldNames.find_first_not_of(", "));
    std::string_view name = fieldNames.substr(0, fieldNames.find_first_of(", "));
    fieldNames.remove_prefix(name.size());
    if (name.ends_with(kEnding)) name.remove_suffix(kEnding.size());
    return name;
}

void EnemyDataValidator::Bind(int position, std::string_view name, int& trigger) const {
    trigger = RequireParameter(*animator, position, name, Animator::ParameterKind::TRIGGER, context);
}

void EnemyDataValidator::Bind(int position, std::string_view name, AnimatorFlag& flag) const {
    flag.id = RequireParameter(*animator, position, name, Animator::ParameterKind::BOOL, context);
}

void EnemyDataValidator::RequireParts(int least) const {
    if (std::ssize(enemy->bodyParts) < least) context.Fail("needs at least " + ToText(least) + " bodyParts");
}

void EnemyDataValidator::NoteAttack(int trigger) const {
    if (enemy != nullptr && std::ranges::count(enemy->attackTriggers, trigger) == 0)
        enemy->attackTriggers.push_back(trigger);
}

void EnemyDataValidator::RequireBlow(int trigger, std::string_view operation, float flight,
                                     std::optional<DamageType> type) const {
    NoteAttack(trigger);
    RequireEvent(trigger, operation);
    enemy->forecast.Watch(operation, flight, type);
}

void EnemyDataValidator::RequireAttackClip(int trigger, float impact) const {
    NoteAttack(trigger);
    for (const auto* clip : RequireClips(*animator, trigger, context)) {
        if (clip->loop || !clip->next) Refuse(*clip, "never ends its attack", context);
        const AnimatorController::State& after = animator->Controller()->layers.front().states[clip->next->to];
        if (clip->next->to == 0 && !after.loop)  // state 0 is the arrival, which would play again
            Refuse(*clip, "goes on to \"" + std::string(after.name) + "\": name its \"next\"", context);
        if (clip->length < impact * clip->speed)
            Refuse(*clip, "is over before its blow lands at " + ToText(impact) + " s", context);
    }
}

void EnemyDataValidator::RequireEvent(int trigger, std::string_view operation) const {
    for (const auto* clip : RequireClips(*animator, trigger, context)) {
        if (!clip->HasEvent(operation)) Refuse(*clip, "lacks the event " + std::string(operation), context);
    }
}

void EnemyDataValidator::RequireEvents(int trigger, std::initializer_list<std::string_view> inOrder) const {
    for (const std::string_view operation : inOrder) RequireEvent(trigger, operation);
    for (const auto* clip : RequireClips(*animator, trigger, context)) {
        const AnimatorController::Event* previous = nullptr;
        for (const std::string_view operation : inOrder) {
            const AnimatorController::Event* event = clip->FindEvent(operation);
            if (previous != nullptr && event < previous)  // both point into the clip's list, sorted by time
                Refuse(*clip, "calls " + std::string(operation) + " before " + std::string(previous->operation),
                       context);
            previous = event;
        }
    }
}

float EnemyDataValidator::RequireEventWithin(int trigger, std::string_view operation, float seconds) const {
    RequireEvent(trigger, operation);
    float time = 0.f;
    for (const auto* clip : RequireClips(*animator, trigger, context)) {
        time = clip->FindEvent(operation)->time / clip->speed;
        if (time >= seconds)
            Refuse(*clip, "must call " + std::string(operation) + " within " + ToText(seconds) + " s", context);
    }
    return time;
}

void EnemyDataValidator::RequireEnd(int trigger) const {
    for (const auto* clip : RequireClips(*animator, trigger, context)) {
        if (clip->loop || !clip->next) Refuse(*clip, "never ends", context);
    }
}

void EnemyDataValidator::RequireLoop(int trigger) const {
    for (const auto* clip : RequireClips(*animator, trigger, context)) {
        if (!clip->loop) Refuse(*clip, "must loop", context);
    }
}

RosterEnemyDataValidator::RosterEnemyDataValidator(RosterEnemy& checked, LoadContext& loadContext)
    : EnemyDataValidator(checked, loadContext), owner(checked) {}

void RosterEnemyDataValidator::AddAttack(EnemyAttack attack) const {
    if (!attack.kind) attack.kind = attack.type;
    for (const ValidatedAttack& earlier : owner.attacks) {
        if (earlier.kind == attack.kind && !earlier.when)
            context.Fail("an attack is never chosen, since one of the same kind comes first that lacks a `when`");
    }
    context.Require(attack.time > 0.f, "an attack has no `time`");
    RequireAttackClip(attack.trigger, attack.time);
    // The list is taken out of the attack, or the copy that each strike makes would allocate memory.
    for (const auto& [event, flight, type] : std::exchange(attack.blows, {}))
        RequireBlow(attack.trigger, event, flight, type);
    owner.attacks.push_back(ValidatedAttack(std::move(attack)));
}

}  // namespace kv

#include "platform/services/local_notifications.h"

#include <algorithm>

#include "platform/base/journal.h"
#include "platform/services/desktop_programs.h"
#include "platform/services/services.h"
#include "platform/storage/disk.h"

namespace kv {
namespace {

constexpr int kLargestId = 1'000'000'000;

int IdOf(const Json& value) { return static_cast<int>(std::clamp<std::int64_t>(value.Integer(), 0, kLargestId)); }

}  // namespace

void LocalNotifications::RegisterChannel(NotificationChannel channel) { channels.push_back(std::move(channel)); }

int LocalNotifications::Send(const Notification& notification, std::string_view channelId) {
    if (std::ranges::find(channels, channelId, &NotificationChannel::id) == channels.end()) {
        Log::Warning("There is no notification channel " + std::string(channelId));
        return 0;
    }
    Refresh();
    lastId = lastId % kLargestId + 1;
    entries.push_back({lastId, std::string(channelId), notification});
    Write();
    return lastId;
}

LocalNotifications::Status LocalNotifications::StatusOf(int id) {
    const std::vector<Entry>& all = All();
    const auto found = std::ranges::find(all, id, &Entry::id);
    if (found == all.end()) return Status::UNKNOWN;
    return found->delivered ? Status::DELIVERED : Status::SCHEDULED;
}

void LocalNotifications::Cancel(int id) {
    Refresh();
    if (std::erase_if(entries, [id](const Entry& entry) { return entry.id == id; }) > 0) Write();
}

void LocalNotifications::CancelAllDisplayed() {
    Refresh();
    if (std::erase_if(entries, [](const Entry& entry) { return entry.delivered; }) > 0) Write();
}

const std::vector<LocalNotifications::Entry>& LocalNotifications::All() {
    Refresh();
    return entries;
}

void LocalNotifications::ShowThoseDue() { Refresh(/*show=*/true); }

void LocalNotifications::Refresh(bool show) {
    if (!std::exchange(isRead, true)) Read();
    bool anyIsDue = false;
    for (Entry& entry : entries) {
        const Notification& notification = entry.notification;
        if (entry.delivered || notification.fireTime > Calendar::Now()) continue;
        entry.delivered = true;
        anyIsDue = true;
        if (!show) continue;
        Journal::Note(Journal::Kind::NOTIFICATION, notification.title, notification.text);
        StartDesktopProgram({"notify-send", "--app-name", std::string(Services::kProductName), "--", notification.title,
                             notification.text});
    }
    if (anyIsDue) Write();
}

void LocalNotifications::Read() {
    const Json file = Json::Parse(Disk::Current().ReadFile(kNotificationsFile).value_or("")).value_or(Json());
    lastId = IdOf(file["lastId"]);
    for (const Json& item : file["notifications"].Items()) {
        const std::optional<DateTime> fireTime = DateTime::FromIsoText(item["fireTime"].Text());
        if (!fireTime) continue;
        const Notification notification{item["title"].Text(),     item["text"].Text(), item["smallIcon"].Text(),
                                        item["largeIcon"].Text(), *fireTime,           item["showTimestamp"].Bool()};
        entries.push_back({IdOf(item["id"]), item["channel"].Text(), notification, item["delivered"].Bool()});
    }
}

void LocalNotifications::Write() const {
    Json file = Json::Map(), list = Json::List();
    for (const auto& [id, channel, notification, delivered] : entries) {
        Json& item = list.Add(Json::Map());
        item.Set("id", id);
        item.Set("channel", channel);
        item.Set("title", notification.title);
        item.Set("text", notification.text);
        item.Set("smallIcon", notification.smallIcon);
        item.Set("largeIcon", notification.largeIcon);
        item.Set("fireTime", notification.fireTime.IsoText());
        item.Set("showTimestamp", notification.showTimestamp);
        item.Set("delivered", delivered);
    }
    file.Set("lastId", lastId);
    file.Set("notifications", std::move(list));
    Disk::Current().ReplaceFile(kNotificationsFile, file.Indented());
}

}  // namespace kv

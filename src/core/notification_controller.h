#pragma once

#include "platform/base/calendar.h"

namespace kv {

// The reminders that the game leaves with the device. Of each kind only the latest stands; one whose
// time has passed changes nothing.
class NotificationController {
public:
    static void Init();  // takes away those that have been shown

    static void SendNotificationPatrol(int hours);
    static void SendNotificationTournament(int hours);  // not used by the game
    static void SendNotificationPvP_LastDay(DateTime fireTime);
    static void SendNotificationPvP_Restart(DateTime fireTime);
    static void SendNotificationVipPack_WeeklyReward(DateTime fireTime);
    static void SendNotificationNewDailyMissionsAvailable(DateTime fireTime);
};

}  // namespace kv

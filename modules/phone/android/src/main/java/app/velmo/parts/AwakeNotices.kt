package app.velmo.parts

import android.app.NotificationManager
import android.content.Context
import android.content.Intent
import android.os.PowerManager
import expo.modules.notifications.notifications.model.Notification
import expo.modules.notifications.notifications.triggers.DateTrigger
import expo.modules.notifications.service.NotificationsService

/**
 * Takes the alarms of planned notices in place of the library's own receiver, and keeps the phone awake until the notice
 * has appeared. The library passes it on by further broadcasts, and a phone that lies still may fall asleep between them.
 */
class AwakeNotices : NotificationsService() {
  override fun onReceive(context: Context, intent: Intent?) {
    runCatching {
      if (intent?.getStringExtra(NotificationsService.EVENT_TYPE_KEY) == "trigger") {
        stayAwake(context)
        removeOld(context)
      }
    }
    super.onReceive(context, intent)
  }

  /** Shows the notice. The library would first ask the open app, which may be starting, or end before it answers. */
  override fun onReceiveNotification(context: Context, intent: Intent) {
    if (!isOver(intent.getParcelableExtra(NotificationsService.NOTIFICATION_KEY))) onPresentNotification(context, intent)
  }

  /**
   * Whether it is hours late. Android holds back the alarms of an app whose background use is restricted, and brings them
   * all once that is opened: each adhan of the last days would sound.
   */
  private fun isOver(notice: Notification?): Boolean {
    val request = notice?.notificationRequest ?: return false
    val due = (request.trigger as? DateTrigger)?.timestamp ?: return false
    return isOfADay(request.identifier) && due < System.currentTimeMillis() - LATEST_MS
  }

  /** Android heeds it for about ten seconds after such an alarm. */
  private fun stayAwake(context: Context) {
    val power = context.getSystemService(PowerManager::class.java)
    power?.newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "velmo:notice")?.acquire(10_000)
  }

  /**
   * Removes a day's notices after another day. While 25 stand, Android shows no other one of the app, not even an adhan.
   * The one that asks to open the app stays.
   */
  private fun removeOld(context: Context) {
    val notices = context.getSystemService(NotificationManager::class.java) ?: return
    val dayAgo = System.currentTimeMillis() - 24 * 60 * 60 * 1000
    for (notice in notices.activeNotifications) {
      val id = notice.tag ?: continue // the player's
      if (isOfADay(id) && notice.postTime < dayAgo) notices.cancel(id, notice.id)
    }
  }

  private fun isOfADay(id: String) = DATE.containsMatchIn(id) && !id.startsWith("runs-out:")

  private companion object {
    val DATE = Regex("""\d{4}-\d{2}-\d{2}""")

    /** Without the right to exact alarms, Android may bring a notice an hour late. */
    const val LATEST_MS = 65 * 60 * 1000
  }
}

package app.velmo.parts

import android.content.Context
import android.content.Intent
import android.os.PowerManager
import expo.modules.notifications.service.NotificationsService

/**
 * Takes the alarms of planned notices in place of the library's own receiver, and keeps the phone awake until the notice
 * has appeared. The library passes it on by further broadcasts, and a phone that lies still may fall asleep between them.
 */
class AwakeNotices : NotificationsService() {
  override fun onReceive(context: Context, intent: Intent?) {
    runCatching { if (intent?.getStringExtra(NotificationsService.EVENT_TYPE_KEY) == "trigger") stayAwake(context) }
    super.onReceive(context, intent)
  }

  /** Android heeds it for about ten seconds after such an alarm. */
  private fun stayAwake(context: Context) {
    val power = context.getSystemService(PowerManager::class.java)
    power?.newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "velmo:notice")?.acquire(10_000)
  }
}

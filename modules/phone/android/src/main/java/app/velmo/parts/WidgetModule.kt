package app.velmo.parts

import android.app.AlarmManager
import android.app.PendingIntent
import android.appwidget.AppWidgetManager
import android.content.Intent
import android.os.Build
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Redraws the widgets at a given time, also if notifications aren't allowed. */
class WidgetModule : Module() {
  private val context get() = requireNotNull(appContext.reactContext)

  override fun definition() = ModuleDefinition {
    Name("VelmoWidgets")

    Function("redrawAt") { moment: Double ->
      val alarms = requireNotNull(context.getSystemService(AlarmManager::class.java))
      val widgets = AppWidgetManager.getInstance(context)
      val own = widgets.installedProviders.map { it.provider }.filter { it.packageName == context.packageName }
      for (provider in own) {
        val ids = widgets.getAppWidgetIds(provider)
        val update = Intent(AppWidgetManager.ACTION_APPWIDGET_UPDATE)
          .setComponent(provider)
          .putExtra(AppWidgetManager.EXTRA_APPWIDGET_IDS, ids)
        val flags = PendingIntent.FLAG_UPDATE_CURRENT or PendingIntent.FLAG_IMMUTABLE
        val alarm = PendingIntent.getBroadcast(context, 0, update, flags)
        when {
          ids.isEmpty() -> alarms.cancel(alarm)
          // Doesn't wake a sleeping phone, whose screen is off anyway: the alarm runs as soon as it wakes.
          mayBeExact(alarms) -> alarms.setExact(AlarmManager.RTC, moment.toLong(), alarm)
          else -> alarms.set(AlarmManager.RTC, moment.toLong(), alarm)
        }
      }
    }
  }

  private fun mayBeExact(alarms: AlarmManager) =
    Build.VERSION.SDK_INT < Build.VERSION_CODES.S || alarms.canScheduleExactAlarms()
}

package app.velmo.parts

import android.app.AlarmManager
import android.app.PendingIntent
import android.appwidget.AppWidgetManager
import android.content.Intent
import android.os.Build
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Has the widgets drawn anew at a moment, also where the app may send no notices. */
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
          // A sleeping phone isn't woken: nobody looks at it, and the alarm comes as soon as somebody does.
          mayBeExact(alarms) -> alarms.setExact(AlarmManager.RTC, moment.toLong(), alarm)
          else -> alarms.set(AlarmManager.RTC, moment.toLong(), alarm)
        }
      }
    }
  }

  private fun mayBeExact(alarms: AlarmManager) =
    Build.VERSION.SDK_INT < Build.VERSION_CODES.S || alarms.canScheduleExactAlarms()
}

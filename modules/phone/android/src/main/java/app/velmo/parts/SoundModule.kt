package app.velmo.parts

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import android.media.AudioManager
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Sends an event when headphones are unplugged, so that the recitation doesn't go on aloud. */
class SoundModule : Module() {
  private val unplugged = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) = sendEvent("headphonesOut", emptyMap<String, Any?>())
  }

  override fun definition() = ModuleDefinition {
    Name("VelmoSound")
    Events("headphonesOut")
    OnCreate {
      appContext.reactContext?.registerReceiver(unplugged, IntentFilter(AudioManager.ACTION_AUDIO_BECOMING_NOISY))
    }
    OnDestroy { appContext.reactContext?.unregisterReceiver(unplugged) }
  }
}

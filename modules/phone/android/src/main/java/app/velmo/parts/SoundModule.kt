package app.velmo.parts

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import android.media.AudioAttributes
import android.media.AudioManager
import android.media.AudioPlaybackConfiguration
import android.os.Build
import android.os.Handler
import android.os.Looper
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/**
 * Sends an event when headphones are unplugged, so that the recitation doesn't go on aloud, and when a notice begins to
 * sound: Android only turns the recitation down under an adhan. Tells whether notices sound at all, and whether there is a
 * call. Ends the sounds of other apps.
 */
class SoundModule : Module() {
  private val unplugged = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) = sendEvent("headphonesOut", emptyMap<String, Any?>())
  }

  private var notices: AudioManager.AudioPlaybackCallback? = null

  private val audio get() = appContext.reactContext?.getSystemService(Context.AUDIO_SERVICE) as? AudioManager

  override fun definition() = ModuleDefinition {
    Name("VelmoSound")
    Events("headphonesOut", "noticeSound")

    // Whether the phone's notices are silent: by its switch, in Do Not Disturb, or with their volume at zero.
    Function("isSilenced") {
      audio?.run {
        ringerMode != AudioManager.RINGER_MODE_NORMAL || getStreamVolume(AudioManager.STREAM_NOTIFICATION) == 0
      }
    }

    // Android gives the sound back to the app that had it before, unless another one has taken it for good.
    Function("endOtherSounds") {
      val nobody = AudioManager.OnAudioFocusChangeListener {}
      @Suppress("DEPRECATION")
      audio?.requestAudioFocus(nobody, AudioManager.STREAM_MUSIC, AudioManager.AUDIOFOCUS_GAIN)
      @Suppress("DEPRECATION")
      audio?.abandonAudioFocus(nobody)
    }

    // Also while the phone rings, and in calls of other apps.
    Function("isInCall") { audio?.run { mode != AudioManager.MODE_NORMAL } }

    OnCreate {
      appContext.reactContext?.registerReceiver(unplugged, IntentFilter(AudioManager.ACTION_AUDIO_BECOMING_NOISY))
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) {
        notices = NoticeListener { sendEvent("noticeSound", emptyMap<String, Any?>()) }
          .also { audio?.registerAudioPlaybackCallback(it, Handler(Looper.getMainLooper())) }
      }
    }
    OnDestroy {
      appContext.reactContext?.unregisterReceiver(unplugged)
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) notices?.let { audio?.unregisterAudioPlaybackCallback(it) }
    }
  }
}

/** Only for Android 8 and newer. */
private class NoticeListener(private val onSound: () -> Unit) : AudioManager.AudioPlaybackCallback() {
  private var isHeard = false

  override fun onPlaybackConfigChanged(playing: List<AudioPlaybackConfiguration>) {
    val wasHeard = isHeard
    isHeard = playing.any { it.audioAttributes.usage == AudioAttributes.USAGE_NOTIFICATION }
    if (isHeard && !wasHeard) onSound()
  }
}

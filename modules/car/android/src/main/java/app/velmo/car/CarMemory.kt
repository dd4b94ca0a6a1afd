package app.velmo.car

import android.content.Context
import org.json.JSONObject

/** Stores what happened in the car until the app reads it. */
class CarMemory(context: Context) {
  companion object {
    /** Called with each ayah while the app runs. */
    var onPlace: ((String) -> Unit)? = null
  }

  private val kept = context.getSharedPreferences("velmo.car", Context.MODE_PRIVATE)

  val place: String? get() = kept.getString("place", null)
  val voice: String? get() = kept.getString("voice", null)

  /** Whether the car has downloaded files. */
  var downloaded: Boolean
    get() = kept.getBoolean("downloaded", false)
    set(value) = kept.edit().putBoolean("downloaded", value).apply()

  fun heard(surah: Int, ayah: Int, playlist: String?) {
    val now = System.currentTimeMillis()
    val place = JSONObject().put("surah", surah).put("ayah", ayah).put("at", now).put("playlist", playlist).toString()
    kept.edit().putString("place", place).apply()
    onPlace?.invoke(place)
  }

  fun choose(voice: String) {
    val choice = JSONObject().put("voice", voice).put("at", System.currentTimeMillis()).toString()
    kept.edit().putString("voice", choice).putBoolean("voiceIsNew", true).apply()
  }

  /** The voice chosen in the car, or null once the app has read it. */
  fun newVoice(): String? =
    if (kept.getBoolean("voiceIsNew", false)) voice?.let { JSONObject(it).getString("voice") } else null

  fun voiceForApp(): String? = voice.also { kept.edit().putBoolean("voiceIsNew", false).apply() }
}

package app.velmo.car

import android.content.ComponentName
import android.content.Context
import android.os.Bundle
import android.os.Handler
import android.os.Looper
import androidx.core.content.ContextCompat
import androidx.media3.common.MediaItem
import androidx.media3.session.MediaController
import androidx.media3.session.SessionCommand
import androidx.media3.session.SessionToken
import com.google.common.util.concurrent.ListenableFuture
import expo.modules.kotlin.Promise
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import org.json.JSONArray
import org.json.JSONObject

/** Lets the app see what happened in the car, and try its player on the phone. */
class CarModule : Module() {
  private val context: Context get() = requireNotNull(appContext.reactContext)
  private val memory get() = CarMemory(context)
  private var connected: ListenableFuture<MediaController>? = null

  override fun definition() = ModuleDefinition {
    Name("VelmoCar")
    Events("carPlace")
    OnCreate { CarMemory.onPlace = { place -> sendEvent("carPlace", bundleOf(JSONObject(place))) } }
    OnDestroy {
      CarMemory.onPlace = null
      // React Native ends its modules on a thread of its own.
      connected?.let { Handler(Looper.getMainLooper()).post { MediaController.releaseFuture(it) } }
    }

    Function("resume") { memory.place }
    Function("voice") { memory.voiceForApp() }
    Function("downloaded") { memory.downloaded }
    Function("downloadedClear") { memory.downloaded = false }

    AsyncFunction("browse") { folder: String -> jsonOf { it.children(folder) } }
    AsyncFunction("search") { text: String -> jsonOf { it.search(text) } }
    AsyncFunction("state") { promise: Promise -> withPlayer(promise) { promise.resolve(stateOf(it).toString()) } }
    AsyncFunction("play") { id: String, promise: Promise -> withPlayer(promise) { play(it, id, promise) } }
    AsyncFunction("control") { what: String, promise: Promise -> withPlayer(promise) { control(it, what, promise) } }
    Function("testAdhan") { seconds: Int, _: String ->
      val isOn = CarLibrary.read(context)?.adhanInCar == true
      if (isOn) CarService.testAdhanAt = System.currentTimeMillis() + seconds * 1000L
      isOn
    }
  }

  private fun jsonOf(items: (CarLibrary) -> List<CarItem>): String =
    JSONArray(CarLibrary.read(context)?.let(items).orEmpty().map { it.toJson() }).toString()

  /** Runs `work` on the main thread, the only one that may use the service's player. `work` settles the promise. */
  private fun withPlayer(promise: Promise, work: (MediaController) -> Unit) {
    val onMain = ContextCompat.getMainExecutor(context)
    onMain.execute {
      val future = connected ?: MediaController
        .Builder(context, SessionToken(context, ComponentName(context, CarService::class.java)))
        .buildAsync()
        .also { connected = it }
      future.addListener({
        try {
          work(future.get())
        } catch (error: Exception) {
          connected = null
          promise.reject("ERR_CAR", error.message, error)
        }
      }, onMain)
    }
  }

  /** Plays an item. Resolves once its file is here, or rejects with the reason why it can't be played. */
  private fun play(player: MediaController, id: String, promise: Promise) {
    CarService.onAnswer?.invoke(null) // the item before is no longer wanted
    CarService.onAnswer = { why -> if (why == null) promise.resolve() else promise.reject("ERR_CAR", why, null) }
    player.setMediaItem(MediaItem.Builder().setMediaId(id).build())
    player.prepare()
    player.play()
  }

  private fun control(player: MediaController, what: String, promise: Promise) {
    val surah = player.currentMediaItem?.mediaId?.removePrefix("surah:")?.toIntOrNull() ?: 0
    when (what) {
      "toggle" -> if (player.isPlaying) player.pause() else player.play()
      "stop" -> { player.stop(); player.clearMediaItems() }
      "prevAyah" -> player.sendCustomCommand(SessionCommand(CarService.PREVIOUS_AYAH, Bundle.EMPTY), Bundle.EMPTY)
      "nextAyah" -> player.sendCustomCommand(SessionCommand(CarService.NEXT_AYAH, Bundle.EMPTY), Bundle.EMPTY)
      "prevSurah", "nextSurah" -> {
        val next = surah + if (what == "nextSurah") 1 else -1
        if (surah > 0 && next in 1..114) return play(player, "surah:$next", promise)
      }
    }
    promise.resolve()
  }

  private fun stateOf(player: MediaController): JSONObject {
    val item = player.currentMediaItem ?: return JSONObject()
    val about = player.mediaMetadata
    return JSONObject()
      .put("id", item.mediaId)
      .put("title", "${about.title ?: ""}")
      .put("subtitle", "${about.subtitle ?: ""}")
      .put("artist", "${about.artist ?: ""}")
      .put("positionMs", player.currentPosition)
      .put("durationMs", player.duration.coerceAtLeast(0L))
      .put("queue", player.mediaItemCount)
      .put("playing", player.isPlaying)
  }

  private fun bundleOf(place: JSONObject) = Bundle().apply {
    putInt("surah", place.getInt("surah"))
    putInt("ayah", place.getInt("ayah"))
    putDouble("at", place.getDouble("at"))
    if (place.has("playlist")) putString("playlist", place.getString("playlist"))
  }
}

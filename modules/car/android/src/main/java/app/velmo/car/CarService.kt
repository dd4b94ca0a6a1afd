package app.velmo.car

import android.app.Notification
import android.app.NotificationManager
import android.app.PendingIntent
import android.content.Context
import android.net.ConnectivityManager
import android.net.Uri
import android.os.Build
import android.os.Bundle
import android.os.Handler
import android.os.Looper
import androidx.media3.common.AudioAttributes
import androidx.media3.common.C
import androidx.media3.common.MediaItem
import androidx.media3.common.MediaMetadata
import androidx.media3.common.Player
import androidx.media3.exoplayer.ExoPlayer
import androidx.media3.session.CommandButton
import androidx.media3.session.LibraryResult
import androidx.media3.session.MediaLibraryService
import androidx.media3.session.MediaSession
import androidx.media3.session.SessionCommand
import androidx.media3.session.SessionError
import androidx.media3.session.SessionResult
import com.google.common.collect.ImmutableList
import com.google.common.util.concurrent.Futures
import com.google.common.util.concurrent.ListenableFuture
import com.google.common.util.concurrent.MoreExecutors
import java.util.concurrent.Callable
import java.util.concurrent.Executors

/** The player that a car finds on the phone. It needs only the library's file: the app may be closed. */
class CarService : MediaLibraryService() {
  companion object {
    const val PREVIOUS_AYAH = "app.velmo.car.PREVIOUS_AYAH"
    const val NEXT_AYAH = "app.velmo.car.NEXT_AYAH"
    private const val LOOK_EVERY_MS = 1000L
    /** How late an adhan may still sound. */
    private const val ADHAN_LATE_MS = 60_000L
    /** The name is in src/notices/channels.ts too. */
    private const val SILENT_CHANNEL = "prayer-silent-v2"

    /** When a test adhan is due, or 0. */
    @Volatile var testAdhanAt = 0L

    /** Called on the main thread: with null once an item is ready, or with the reason why it can't be played. */
    var onAnswer: ((String?) -> Unit)? = null
  }

  private val main = Handler(Looper.getMainLooper())
  private val worker = MoreExecutors.listeningDecorator(Executors.newSingleThreadExecutor())
  /** Downloads on its own thread, so that the lists don't wait. */
  private val loader = MoreExecutors.listeningDecorator(Executors.newSingleThreadExecutor())
  private lateinit var player: ExoPlayer
  private lateinit var session: MediaLibrarySession
  private var library: CarLibrary? = null
  private var clips: List<Clip> = emptyList()
  private var playlist: String? = null
  private var lastPlace: Pair<Int, Int>? = null
  private var adhan: ExoPlayer? = null
  private var lookedAt = System.currentTimeMillis()

  override fun onCreate() {
    super.onCreate()
    player = ExoPlayer.Builder(this)
      .setAudioAttributes(AudioAttributes.Builder().setUsage(C.USAGE_MEDIA).setContentType(C.AUDIO_CONTENT_TYPE_SPEECH).build(), true)
      .setHandleAudioBecomingNoisy(true)
      .setWakeMode(C.WAKE_MODE_NETWORK)
      .build()
    // The lock screen's session of expo-audio has the name that is given without one, and no two may share it.
    val builder = MediaLibrarySession.Builder(this, player, Answers()).setId("VelmoCar")
    // A tap on the player's notice opens the app.
    packageManager.getLaunchIntentForPackage(packageName)?.let {
      builder.setSessionActivity(PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE))
    }
    session = builder.build()
    player.addListener(object : Player.Listener {
      override fun onPlaybackStateChanged(state: Int) {
        if (state == Player.STATE_ENDED) goOn()
      }
    })
    main.post(look)
  }

  override fun onGetSession(controller: MediaSession.ControllerInfo): MediaLibrarySession = session

  override fun onDestroy() {
    main.removeCallbacks(look)
    worker.shutdownNow()
    loader.shutdownNow()
    adhan?.release()
    session.release()
    player.release()
    super.onDestroy()
  }

  /** Saves the current ayah, and plays an adhan when it is due. */
  private val look = object : Runnable {
    override fun run() {
      val now = System.currentTimeMillis()
      if (player.isPlaying) {
        keepPlace()
        callAdhan(now)
      }
      if (adhan?.isPlaying == true) hushPhone()
      lookedAt = now
      main.postDelayed(this, LOOK_EVERY_MS)
    }
  }

  private fun keepPlace() {
    val clip = clips.getOrNull(player.currentMediaItemIndex)?.takeIf { it.leads } ?: return
    val place = clip.part.surah to ayahAt(clip)
    if (place == lastPlace) return
    lastPlace = place
    CarMemory(this).heard(place.first, place.second, playlist)
  }

  private fun ayahAt(clip: Clip): Int {
    val heard = clip.cues.indexOfLast { it.first <= clip.startMs + player.currentPosition } + 1
    return heard.coerceIn(clip.part.from, clip.part.to)
  }

  private fun callAdhan(now: Long) {
    val library = library ?: return
    if (adhan != null) return
    val test = testAdhanAt in (lookedAt + 1)..now
    val due = library.adhans.takeIf { library.adhanInCar }
      ?.find { it.getLong("at") in (maxOf(lookedAt, now - ADHAN_LATE_MS) + 1)..now }
    if (!test && due == null) return
    val sound = "adhan_" + (due?.getString("kind") ?: "standard")
    player.pause()
    val alone = AudioAttributes.Builder().setUsage(C.USAGE_MEDIA).build()
    adhan = ExoPlayer.Builder(this)
      .setAudioAttributes(alone, true)
      .setHandleAudioBecomingNoisy(true)
      .setWakeMode(C.WAKE_MODE_LOCAL)
      .build()
      .apply {
        setMediaItem(MediaItem.fromUri(Uri.parse("android.resource://$packageName/raw/$sound")))
        addListener(object : Player.Listener {
          override fun onPlaybackStateChanged(state: Int) {
            if (state == Player.STATE_ENDED) afterAdhan()
          }
          /** Something ended the adhan early: the user resumed the recitation, got a call, or left the car. */
          override fun onPlayWhenReadyChanged(wanted: Boolean, reason: Int) {
            if (!wanted) afterAdhan(goOn = false)
          }
          override fun onPlayerError(error: androidx.media3.common.PlaybackException) = afterAdhan()
        })
        prepare()
        play()
      }
  }

  /** Silences the phone's own adhan while the car plays one: its notice appears without sound. */
  private fun hushPhone() {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.O) return
    val notices = getSystemService(NotificationManager::class.java) ?: return
    for (shown in notices.activeNotifications) {
      if (shown.notification.channelId?.startsWith("adhan-") != true) continue
      val silent = Notification.Builder.recoverBuilder(this, shown.notification).setChannelId(SILENT_CHANNEL).build()
      notices.cancel(shown.tag, shown.id)
      notices.notify(shown.tag, shown.id, silent)
    }
  }

  private fun afterAdhan(goOn: Boolean = true) {
    val over = adhan ?: return
    adhan = null
    main.post { over.release() }
    if (goOn) player.play()
  }

  /** Plays the next surah after a whole one, if the user has chosen that. */
  private fun goOn() {
    val last = clips.lastOrNull()?.part ?: return
    val library = library ?: return
    if (playlist == null && library.continueNext && last.surah < 114) playSurah(last.surah + 1)
  }

  private fun playSurah(surah: Int) {
    val id = "surah:$surah"
    Futures.addCallback(
      prepared(id),
      object : com.google.common.util.concurrent.FutureCallback<MediaSession.MediaItemsWithStartPosition> {
        override fun onSuccess(found: MediaSession.MediaItemsWithStartPosition) {
          player.setMediaItems(found.mediaItems, found.startIndex, found.startPositionMs)
          player.prepare()
          player.play()
        }
        override fun onFailure(error: Throwable) = Unit
      },
      { main.post(it) },
    )
  }

  /** Prepares the sound of an item. Downloads a missing surah first, if the user allows it. */
  private fun prepared(id: String): ListenableFuture<MediaSession.MediaItemsWithStartPosition> {
    val work = Callable {
      val memory = CarMemory(this)
      val chosen = id.removePrefix("voice:")
      if (chosen != id) memory.choose(chosen)
      val library = CarLibrary.read(this) ?: throw IllegalStateException("The app was never opened")
      val place = lastPlace
      val again = if (place == null) library.children("listen").first().id else "continue:${place.first}:${place.second}"
      val wish = library.wish(if (chosen == id) id else again) ?: throw IllegalArgumentException("No such item: $id")
      val online = !library.wifiOnly || !isMetered()
      val missing = library.missing(wish)
      if (missing != null) {
        if (!online) refuse(library.text("needsWifi"))
        if (!missing.run()) refuse(library.text("downloadFailed"))
        memory.downloaded = true
      }
      Triple(library, wish, library.clips(wish, online).ifEmpty { refuse(library.text("downloadFailed")) })
    }
    val told = Callable {
      try {
        work.call()
      } catch (error: Exception) {
        main.post { answer(error.message ?: "$error") }
        throw error
      }
    }
    return Futures.transform(loader.submit(told), { (found, wish, sounds) ->
      answer(null)
      library = found
      clips = sounds
      playlist = wish.playlist
      val index = sounds.indexOfFirst { it.leads && wish.startAyah in it.part.from..it.part.to }.coerceAtLeast(0)
      val start = sounds[index].cues.getOrNull(wish.startAyah - 1)?.first ?: 0L
      val position = (start - sounds[index].startMs).coerceAtLeast(0L)
      MediaSession.MediaItemsWithStartPosition(sounds.map(::mediaItem), index, position)
    }, { main.post(it) })
  }

  private fun answer(why: String?) {
    val tell = onAnswer
    onAnswer = null
    tell?.invoke(why)
  }

  /** Shows in the car why nothing plays. */
  private fun refuse(why: String): Nothing {
    main.post { session.sendError(SessionError(SessionError.ERROR_IO, why)) }
    throw IllegalStateException(why)
  }

  private fun isMetered() = (getSystemService(Context.CONNECTIVITY_SERVICE) as ConnectivityManager).isActiveNetworkMetered

  private fun mediaItem(clip: Clip): MediaItem {
    val span = MediaItem.ClippingConfiguration.Builder().setStartPositionMs(clip.startMs)
    if (clip.endMs != Long.MAX_VALUE) span.setEndPositionMs(clip.endMs)
    return MediaItem.Builder()
      .setMediaId("surah:${clip.part.surah}")
      .setUri(clip.address)
      .setClippingConfiguration(span.build())
      .setMediaMetadata(MediaMetadata.Builder().setTitle(clip.title).setArtist(clip.artist).build())
      .build()
  }

  private fun stepAyah(by: Int) {
    val clip = clips.getOrNull(player.currentMediaItemIndex) ?: return
    val ayah = ayahAt(clip) + by
    if (ayah !in clip.part.from..clip.part.to) {
      // "Next" and "previous" skip the translation after an ayah.
      val others = clips.indices.filter { clips[it].leads }
      val at = player.currentMediaItemIndex
      val next = if (by > 0) others.firstOrNull { it > at } else others.lastOrNull { it < at }
      if (next != null) player.seekTo(next, 0L)
      return
    }
    val start = clip.cues.getOrNull(ayah - 1)?.first ?: return
    player.seekTo((start - clip.startMs).coerceAtLeast(0L))
  }

  private fun browsed(item: CarItem): MediaItem {
    val extras = Bundle()
    item.group?.let { extras.putString("android.media.browse.CONTENT_STYLE_GROUP_TITLE_HINT", it) }
    val about = MediaMetadata.Builder()
      .setTitle(item.title).setSubtitle(item.subtitle).setExtras(extras)
      .setIsBrowsable(item.browsable).setIsPlayable(!item.browsable)
      .build()
    return MediaItem.Builder().setMediaId(item.id).setMediaMetadata(about).build()
  }

  private inner class Answers : MediaLibrarySession.Callback {
    override fun onConnect(session: MediaSession, controller: MediaSession.ControllerInfo): MediaSession.ConnectionResult {
      val texts = CarLibrary.read(this@CarService)
      val commands = MediaSession.ConnectionResult.DEFAULT_SESSION_AND_LIBRARY_COMMANDS.buildUpon()
      val buttons = listOf(
        Triple(PREVIOUS_AYAH, "prevAyah", CommandButton.ICON_SKIP_BACK),
        Triple(NEXT_AYAH, "nextAyah", CommandButton.ICON_SKIP_FORWARD),
      ).map { (action, name, icon) ->
        val command = SessionCommand(action, Bundle.EMPTY)
        commands.add(command)
        // Without a name the session breaks.
        CommandButton.Builder(icon).setSessionCommand(command).setDisplayName(texts?.text(name) ?: name).build()
      }
      return MediaSession.ConnectionResult.AcceptedResultBuilder(session)
        .setAvailableSessionCommands(commands.build())
        .setCustomLayout(ImmutableList.copyOf(buttons))
        .build()
    }

    override fun onCustomCommand(
      session: MediaSession,
      controller: MediaSession.ControllerInfo,
      command: SessionCommand,
      args: Bundle,
    ): ListenableFuture<SessionResult> {
      stepAyah(if (command.customAction == NEXT_AYAH) 1 else -1)
      return Futures.immediateFuture(SessionResult(SessionResult.RESULT_SUCCESS))
    }

    override fun onGetLibraryRoot(
      session: MediaLibrarySession,
      browser: MediaSession.ControllerInfo,
      params: LibraryParams?,
    ): ListenableFuture<LibraryResult<MediaItem>> =
      Futures.immediateFuture(LibraryResult.ofItem(browsed(CarItem("root", "Velmo", browsable = true)), params))

    override fun onGetChildren(
      session: MediaLibrarySession,
      browser: MediaSession.ControllerInfo,
      parentId: String,
      page: Int,
      pageSize: Int,
      params: LibraryParams?,
    ): ListenableFuture<LibraryResult<ImmutableList<MediaItem>>> = paged(page, pageSize, params) { it.children(parentId) }

    override fun onSearch(
      session: MediaLibrarySession,
      browser: MediaSession.ControllerInfo,
      query: String,
      params: LibraryParams?,
    ): ListenableFuture<LibraryResult<Void>> {
      val found = CarLibrary.read(this@CarService)?.search(query).orEmpty()
      session.notifySearchResultChanged(browser, query, found.size, params)
      return Futures.immediateFuture(LibraryResult.ofVoid())
    }

    override fun onGetSearchResult(
      session: MediaLibrarySession,
      browser: MediaSession.ControllerInfo,
      query: String,
      page: Int,
      pageSize: Int,
      params: LibraryParams?,
    ): ListenableFuture<LibraryResult<ImmutableList<MediaItem>>> = paged(page, pageSize, params) { it.search(query) }

    private fun paged(page: Int, size: Int, params: LibraryParams?, items: (CarLibrary) -> List<CarItem>):
      ListenableFuture<LibraryResult<ImmutableList<MediaItem>>> = worker.submit(Callable {
        val library = CarLibrary.read(this@CarService)
        if (library == null) LibraryResult.ofError(SessionError.ERROR_INVALID_STATE)
        else LibraryResult.ofItemList(items(library).drop(page * size).take(size).map(::browsed), params)
      })

    override fun onSetMediaItems(
      session: MediaSession,
      controller: MediaSession.ControllerInfo,
      items: MutableList<MediaItem>,
      startIndex: Int,
      startPositionMs: Long,
    ): ListenableFuture<MediaSession.MediaItemsWithStartPosition> {
      val asked = items.first()
      val spoken = asked.requestMetadata.searchQuery
      val id = if (spoken == null) asked.mediaId else CarLibrary.read(this@CarService)?.search(spoken)?.firstOrNull()?.id
      return prepared(id ?: CarLibrary.read(this@CarService)?.children("listen")?.firstOrNull()?.id ?: "")
    }
  }
}

package app.velmo.car

import android.content.Context
import android.net.Uri
import java.io.File
import org.json.JSONArray
import org.json.JSONObject

/** A folder of the list that the car shows, or something in it to play. */
data class CarItem(
  val id: String,
  val title: String,
  val subtitle: String = "",
  val group: String? = null,
  val browsable: Boolean = false,
) {
  fun toJson(): JSONObject = JSONObject()
    .put("id", id).put("title", title).put("subtitle", subtitle).put("group", group)
    .put("browsable", browsable).put("playable", !browsable)
}

data class Part(val surah: Int, val from: Int, val to: Int)

/** A request to play some parts, from an ayah on. */
data class Wish(val title: String, val parts: List<Part>, val playlist: String?, val startAyah: Int = 0)

/** A stretch of one surah's file. */
data class Clip(
  val title: String,
  val artist: String,
  val address: Uri,
  val part: Part,
  /** When each ayah begins and ends in the surah's file. */
  val cues: List<Pair<Long, Long>>,
  val startMs: Long,
  val endMs: Long,
  /** False for a translation after its ayah, which doesn't move the place. */
  val leads: Boolean,
)

/** Reads the file that the app writes with all its lists, so that the car works while the app is closed. */
class CarLibrary private constructor(private val context: Context, private val all: JSONObject) {
  companion object {
    /** Null until the app has been opened once. */
    fun read(context: Context): CarLibrary? = try {
      CarLibrary(context, JSONObject(File(context.filesDir, "car/library.json").readText()))
    } catch (missing: Exception) {
      null
    }
  }

  private val surahs = all.getJSONArray("surahs").objects()
  private val listen = all.getJSONObject("listen")
  private val packs = all.getJSONObject("packs")
  val continueNext: Boolean get() = all.getBoolean("continueNext")
  val adhans: List<JSONObject> get() = all.getJSONObject("adhan").getJSONArray("events").objects()
  val adhanInCar: Boolean get() = all.getJSONObject("adhan").getBoolean("inCar")

  fun text(name: String, vararg values: Pair<String, Any>): String =
    values.fold(all.getJSONObject("text").getString(name)) { text, (key, value) -> text.replace("{$key}", "$value") }

  /** The voice chosen last, in the car or on the phone: the phone takes over the car's choice when it opens. */
  private val voice: String get() = CarMemory(context).newVoice() ?: all.getString("voice")

  fun children(folder: String): List<CarItem> = when (folder) {
    "root" -> listOf(
      CarItem("listen", text("tabListen"), browsable = true),
      CarItem("surahs", text("tabSurah"), browsable = true),
      CarItem("reciters", text("tabReciters"), browsable = true),
      CarItem("favourites", text("tabFavourites"), browsable = true),
    )
    "listen" -> listening()
    "surahs" -> surahs.map(::surahItem)
    "reciters" -> voices()
    "favourites" -> all.getJSONArray("bookmarks").objects().map { placeItem("ayah", it) }
    else -> emptyList()
  }

  private fun listening(): List<CarItem> {
    val now = System.currentTimeMillis()
    val window = listen.getJSONArray("forNow").objects().find { it.getLong("from") <= now && now < it.getLong("until") }
    val (suits, others) = listen.getJSONArray("ready").objects()
      .partition { it.getString("id") == window?.getString("playlist") }
    val goOn = place()?.let { listOf(placeItem("continue", it).copy(group = text("continueListening"))) }
    return goOn.orEmpty() +
      suits.map { listItem(it, "forNow") } +
      listen.getJSONArray("own").objects().map { listItem(it, "yourPlaylists") } +
      others.map { listItem(it, "readyMade") }
  }

  private fun voices(): List<CarItem> {
    val chosen = voice
    fun item(id: String, title: String) = CarItem("voice:$id", title, if (id == chosen) text("inUse") else "")
    val recitation = item("recitation", text("voiceRecitation"))
    if (packs.isNull("translation")) return listOf(recitation)
    return listOf(recitation, item("translation", text("voiceTranslation")), item("both", text("voiceBoth")))
  }

  private fun surahItem(surah: JSONObject): CarItem {
    val file = fileOf(leading(), surah.getInt("n"))
    val size = file.getString("size")
    val isHere = isHere(leading(), file)
    val line = if (isHere || size.isEmpty()) surah.getString("meta") else text("tapToDownload", "size" to size)
    return CarItem("surah:${surah.getInt("n")}", surah.getString("name"), line)
  }

  private fun listItem(list: JSONObject, group: String) =
    CarItem("list:${list.getString("id")}", list.getString("title"), list.getString("subtitle"), text(group))

  private fun placeItem(kind: String, place: JSONObject): CarItem {
    val (surah, ayah) = place.getInt("surah") to place.getInt("ayah")
    return CarItem("$kind:$surah:$ayah", text("place", "surah" to nameOf(surah), "ayah" to ayah))
  }

  /** The place that was heard last, in the car or on the phone. */
  private fun place(): JSONObject? {
    val phone = all.optJSONObject("resume")
    val car = CarMemory(context).place?.let(::JSONObject) ?: return phone
    return if (phone != null && phone.optLong("at") > car.getLong("at")) phone else car
  }

  fun search(typed: String): List<CarItem> {
    val query = typed.trim().lowercase().replace(SURAH_WORD, "")
    val number = query.toIntOrNull()
    if (number != null) return surahs.filter { it.getInt("n") == number }.map(::surahItem)
    val plain = query.filter { it.isLetterOrDigit() }
    if (plain.isEmpty()) return emptyList()
    fun told(surah: JSONObject) = surah.getJSONObject("find").let { it.getString("meaning") + it.getString("arabic") }
    fun names(surah: JSONObject) = surah.getJSONObject("find").getJSONArray("names").objects()
      .flatMap { name -> listOf("plain", "bare").map { name.optString(it) } }
    val named = surahs.filter { surah -> names(surah).any { it.startsWith(plain) } }
    val sound = soundKey(plain)
    val alike = surahs.filter { surah ->
      surah.getJSONObject("find").getJSONArray("names").objects()
        .any { sound.isNotEmpty() && (it.getString("key") == sound || it.getString("full") == sound) }
    }
    val meant = surahs.filter { plain.length > 2 && told(it).contains(plain) }
    return (named + alike + meant).distinct().map(::surahItem)
  }

  /** Gives all spellings of a sound one key, by the same table as the keys of the names. */
  private fun soundKey(name: String) = all.optJSONArray("sounds")?.objects().orEmpty()
    .fold(name) { key, it -> key.replace(Regex(it.getString("spelling")), it.getString("sound")) }

  /** Turns an item of the list into what to play. Null if this library doesn't have it. */
  fun wish(id: String): Wish? {
    val words = id.split(":")
    val surah = words.getOrNull(1)?.toIntOrNull() ?: 0
    return when (words[0]) {
      "surah" -> whole(surah)?.let { Wish(nameOf(surah), listOf(it), null) }
      "ayah" -> whole(surah)?.let { Wish(nameOf(surah), listOf(it), null, words[2].toInt()) }
      "continue" -> {
        val playlist = place()?.optString("playlist").orEmpty()
        val list = if (playlist.isEmpty()) null else wish("list:$playlist")
        val ayah = words[2].toInt()
        val at = list?.parts?.indexOfFirst { it.surah == surah && ayah in it.from..it.to } ?: -1
        if (list != null && at >= 0) list.copy(parts = list.parts.drop(at), startAyah = ayah) else wish("ayah:$surah:$ayah")
      }
      "list" -> (listen.getJSONArray("own").objects() + listen.getJSONArray("ready").objects())
        .find { it.getString("id") == words[1] }
        ?.let { list ->
          val parts = list.getJSONArray("parts").objects().map { Part(it.getInt("surah"), it.getInt("from"), it.getInt("to")) }
          Wish(list.getString("title"), parts, words[1])
        }
      else -> null
    }
  }

  fun whole(surah: Int): Part? = surahs.getOrNull(surah - 1)?.let { Part(surah, 1, it.getInt("ayahs")) }

  /** Returns the sound for a wish, in the chosen voice. Leaves out what is neither on the phone nor online. */
  fun clips(wish: Wish, online: Boolean): List<Clip> {
    val translation = packs.optJSONObject("translation")
    val leading = leading(voiceOf(wish))
    if (voiceOf(wish) == "both" && translation != null) {
      return wish.parts.flatMap { part ->
        (part.from..part.to).flatMap { ayah ->
          val one = Part(part.surah, ayah, ayah)
          listOfNotNull(clip(leading, one, wish, true, online), clip(translation, one, wish, false, online))
        }
      }
    }
    return wish.parts.mapNotNull { clip(leading, it, wish, true, online) }
  }

  /** A playlist with its own voice keeps it. The others play in the one that was chosen last. */
  private fun voiceOf(wish: Wish): String {
    val playlist = (listen.getJSONArray("own").objects() + listen.getJSONArray("ready").objects())
      .find { it.getString("id") == wish.playlist } ?: return voice
    val hasOwn = playlist.getString("voice") != all.getString("voice")
    val stays = hasOwn || (voice == "translation" && playlist.optBoolean("recitedOnly"))
    return if (stays) playlist.getString("voice") else voice
  }

  private fun clip(pack: JSONObject, part: Part, wish: Wish, leads: Boolean, online: Boolean): Clip? {
    val file = fileOf(pack, part.surah)
    if (!online && !isHere(pack, file)) return null
    val address = if (isHere(pack, file)) Uri.fromFile(here(pack, file)) else Uri.parse(file.getString("url"))
    if (address.toString().isEmpty()) return null
    val cues = cues(pack, part.surah)
    val start = cues.getOrNull(part.from - 1)?.first ?: if (part.from == 1) 0 else return null
    val isWhole = part == whole(part.surah)
    val end = if (isWhole) Long.MAX_VALUE else cues.getOrNull(part.to - 1)?.second ?: return null
    val name = nameOf(part.surah)
    val title = if (wish.playlist == null) name else text("playlistTitle", "playlist" to wish.title, "surah" to name)
    return Clip(title, pack.getString("voice"), address, part, cues, if (part.from == 1) 0 else start, end, leads)
  }

  private val tables = mutableMapOf<String, JSONObject?>()
  private val known = mutableMapOf<String, List<Pair<Long, Long>>>()

  private fun cues(pack: JSONObject, surah: Int) =
    known.getOrPut("${pack.getString("id")}:$surah") { readCues(pack, surah) }

  private fun readCues(pack: JSONObject, surah: Int): List<Pair<Long, Long>> {
    val table = tables.getOrPut(pack.getString("id")) {
      val address = pack.getString("cues")
      if (address.isEmpty()) null else JSONObject(File(Uri.parse(address).path!!).readText()).getJSONObject("surahs")
    }
    val ayahs = table?.optJSONArray("$surah") ?: return emptyList()
    return List(ayahs.length()) { ayahs.getJSONArray(it).let { cue -> cue.getLong(0) to cue.getLong(1) } }
  }

  /** Returns the download for a surah whose file isn't on the phone yet, or null. */
  fun missing(wish: Wish): Download? {
    val pack = leading(voiceOf(wish))
    val file = fileOf(pack, wish.parts.first().surah)
    if (isHere(pack, file) || file.getString("url").isEmpty()) return null
    return Download(file.getString("url"), here(pack, file), file.getLong("bytes"), file.getString("sha256"))
  }

  val wifiOnly: Boolean get() = all.getString("downloads") == "wifi"

  private fun leading(spoken: String = voice): JSONObject =
    (if (spoken == "translation") packs.optJSONObject("translation") else null) ?: packs.getJSONObject("recitation")
  private fun fileOf(pack: JSONObject, surah: Int) = pack.getJSONObject("surahs").getJSONObject("$surah")
  private fun here(pack: JSONObject, file: JSONObject) = File(Uri.parse(pack.getString("dir")).path!!, file.getString("file"))
  private fun isHere(pack: JSONObject, file: JSONObject) = here(pack, file).exists()
  private fun nameOf(surah: Int) = surahs[surah - 1].getString("name")
}

private val SURAH_WORD = Regex("^(?:surah|surat|sura|soorah|sorah)[\\s-]+(?=\\S)")

fun JSONArray.objects(): List<JSONObject> = List(length()) { getJSONObject(it) }

package app.velmo.car

import java.io.File
import java.io.IOException
import java.io.InputStream
import java.io.OutputStream
import java.net.URL
import java.security.DigestInputStream
import java.security.MessageDigest

/** A file of a voice that isn't on the phone yet. */
class Download(private val url: String, private val target: File, private val bytes: Long, private val sha256: String) {
  /** Downloads the file, checks its size and hash, and moves it to where the app looks for it. */
  fun run(): Boolean {
    val part = File(target.path + ".car")
    return try {
      target.parentFile?.mkdirs()
      val digest = MessageDigest.getInstance("SHA-256")
      val connection = URL(url).openConnection().apply { connectTimeout = 15_000; readTimeout = 30_000 }
      DigestInputStream(connection.getInputStream(), digest).use { from -> part.outputStream().use { copy(from, it) } }
      val sum = digest.digest().joinToString("") { "%02x".format(it) }
      sum.equals(sha256, ignoreCase = true) && part.renameTo(target)
    } catch (broken: IOException) {
      false
    } finally {
      part.delete()
    }
  }

  /** Stops at the expected size: a server may send without end. */
  private fun copy(from: InputStream, to: OutputStream) {
    val piece = ByteArray(64 * 1024)
    var length = 0L
    generateSequence { from.read(piece).takeIf { it >= 0 } }.forEach {
      length += it
      if (length > bytes) throw IOException("longer than it should be")
      to.write(piece, 0, it)
    }
  }
}

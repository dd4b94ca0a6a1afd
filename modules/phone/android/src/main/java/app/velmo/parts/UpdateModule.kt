package app.velmo.parts

import android.content.pm.PackageInfo
import android.content.pm.PackageManager
import android.net.Uri
import android.text.format.DateFormat
import android.util.Base64
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import java.security.KeyFactory
import java.security.MessageDigest
import java.security.Signature
import java.security.spec.X509EncodedKeySpec

/** Used by src/platform/update-native.ts. */
class UpdateModule : Module() {
  private val context get() = requireNotNull(appContext.reactContext)

  override fun definition() = ModuleDefinition {
    Name("VelmoUpdate")

    Function("is24HourClock") { DateFormat.is24HourFormat(context) }

    Function("verifyP256") { message: String, signature: String, publicKey: String ->
      val key = KeyFactory.getInstance("EC").generatePublic(X509EncodedKeySpec(bytesOf(publicKey)))
      Signature.getInstance("SHA256withECDSA").run {
        initVerify(key)
        update(message.toByteArray())
        verify(bytesOf(signature))
      }
    }

    Function("sha256") { address: String -> sha256(fileAt(address)) }
    AsyncFunction("sha256Async") { address: String -> sha256(fileAt(address)) }

    Function("signerMatches") { address: String ->
      val packages = context.packageManager
      val own = signersOf(packages.getPackageInfo(context.packageName, PackageManager.GET_SIGNATURES))
      own.isNotEmpty() &&
        own == signersOf(packages.getPackageArchiveInfo(fileAt(address).path, PackageManager.GET_SIGNATURES))
    }
  }

  private fun fileAt(address: String) = File(requireNotNull(Uri.parse(address).path))

  private fun bytesOf(base64: String): ByteArray = Base64.decode(base64, Base64.DEFAULT)

  private fun sha256(file: File): String {
    val digest = MessageDigest.getInstance("SHA-256")
    file.inputStream().use { input ->
      val piece = ByteArray(64 * 1024)
      generateSequence { input.read(piece).takeIf { it >= 0 } }.forEach { digest.update(piece, 0, it) }
    }
    return digest.digest().joinToString("") { "%02x".format(it) }
  }

  /** On some phones the newer field is empty for packages that aren't installed. */
  @Suppress("DEPRECATION")
  private fun signersOf(info: PackageInfo?) = info?.signatures?.toSet().orEmpty()
}

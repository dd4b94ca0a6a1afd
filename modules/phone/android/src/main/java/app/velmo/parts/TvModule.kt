package app.velmo.parts

import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.IOException
import java.net.DatagramPacket
import java.net.DatagramSocket
import java.net.InetAddress

/** Turns a sleeping TV on by Wake-on-LAN. */
class TvModule : Module() {
  private companion object {
    val HARDWARE_ADDRESS = Regex("[0-9A-Fa-f]{2}(:[0-9A-Fa-f]{2}){5}")
    const val PORT = 9
  }

  override fun definition() = ModuleDefinition {
    Name("VelmoTv")

    AsyncFunction("wake") { mac: String, broadcast: String ->
      HARDWARE_ADDRESS.matches(mac) && send(magicPacket(mac), broadcast)
    }
  }

  /** Six times FF, then the TV's address sixteen times. */
  private fun magicPacket(mac: String): ByteArray {
    val address = mac.split(':').map { it.toInt(16).toByte() }
    return ByteArray(17 * 6) { if (it < 6) -1 else address[it % 6] }
  }

  private fun send(packet: ByteArray, broadcast: String): Boolean = try {
    DatagramSocket().use {
      it.broadcast = true
      it.send(DatagramPacket(packet, packet.size, InetAddress.getByName(broadcast), PORT))
    }
    true
  } catch (unsent: IOException) {
    false
  }
}

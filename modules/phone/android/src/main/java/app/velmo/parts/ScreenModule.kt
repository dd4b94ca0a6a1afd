package app.velmo.parts

import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Says how the screen is turned, whatever the shape of the device and of the app's window. */
class ScreenModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("VelmoScreen")

    // In quarter turns; null while the app has no screen.
    Function("quarterTurns") {
      @Suppress("DEPRECATION") // the newer way needs Android 11
      appContext.currentActivity?.windowManager?.defaultDisplay?.rotation
    }
  }
}

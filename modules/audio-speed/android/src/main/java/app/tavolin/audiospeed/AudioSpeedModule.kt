package app.tavolin.audiospeed

import androidx.media3.common.Player
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import expo.modules.kotlin.sharedobjects.SharedRef
import kotlinx.coroutines.launch

/** Has a player of expo-audio go faster than twice, which it doesn't do by itself. */
class AudioSpeedModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("AudioSpeed")

    Function("set") { player: SharedRef<Player>, speed: Float ->
      appContext.mainQueue.launch { player.ref.setPlaybackSpeed(speed) }
      Unit
    }
  }
}

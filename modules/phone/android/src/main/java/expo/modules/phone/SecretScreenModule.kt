package expo.modules.phone

import android.view.WindowManager.LayoutParams.FLAG_SECURE
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class SecretScreenModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("PhoneSecretScreen")

    // Blocks screenshots and recordings, and leaves the app's picture among the recent apps empty.
    AsyncFunction("setSecretAsync") { isSecret: Boolean ->
      val window = appContext.throwingActivity.window
      if (isSecret) window.addFlags(FLAG_SECURE) else window.clearFlags(FLAG_SECURE)
    }.runOnQueue(Queues.MAIN)
  }
}

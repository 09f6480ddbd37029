package expo.modules.phone

import android.content.Intent
import android.os.Bundle
import com.facebook.react.ReactActivity

/** The app's activity. Handles starts after Android has closed the app in the background. */
abstract class PhoneActivity : ReactActivity() {
  /** The script doesn't run yet, so it receives no events. */
  private var isStarting = true

  /**
   * Call it before `onCreate`, which must get no state: React Native can't restore its screens from
   * that.
   */
  protected fun comeBackFrom(state: Bundle?) {
    hasResult = false
    // A restored activity still has the link that once opened it. It must not be followed again.
    val isFromHistory = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (state != null || isFromHistory) intent = Intent(Intent.ACTION_MAIN)
  }

  override fun onNewIntent(intent: Intent) {
    if (isStarting) setIntent(intent) // the script reads it when it starts
    super.onNewIntent(intent)
  }

  override fun onActivityResult(requestCode: Int, resultCode: Int, data: Intent?) {
    if (isStarting) hasResult = resultCode == RESULT_OK
    super.onActivityResult(requestCode, resultCode, data)
  }

  override fun onResume() {
    super.onResume()
    isStarting = false
  }

  companion object {
    /**
     * Whether another app, such as the camera, has returned a result that was requested before this
     * app was closed.
     */
    var hasResult = false
      private set
  }
}

package expo.modules.phone

import android.content.Intent
import android.os.Bundle
import com.facebook.react.ReactActivity

/** The app's own activity, as far as Android may have closed the app and brings it back. */
abstract class PhoneActivity : ReactActivity() {
  /** The script doesn't run yet. What happens until then is told to nobody. */
  private var isStarting = true

  /** To be called before `onCreate`, which gets no state: React Native's screens can't be brought back that way. */
  protected fun comeBackFrom(state: Bundle?) {
    hasResult = false
    // With the activity comes what once opened it: that link has been followed long ago.
    val isFromHistory = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (state != null || isFromHistory) intent = Intent(Intent.ACTION_MAIN)
  }

  override fun onNewIntent(intent: Intent) {
    if (isStarting) setIntent(intent) // the script asks for it as it starts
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
    /** The user has come back from another app, as the camera, with what this one had asked for before it was closed. */
    var hasResult = false
      private set
  }
}

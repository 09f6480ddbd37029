package expo.modules.phone

import android.os.Handler
import android.os.Looper
import android.view.Choreographer as Screen
import android.view.Choreographer.FrameCallback
import com.facebook.react.internal.ChoreographerProvider

/**
 * React Native runs its timers with the screen's frames. Some phones give an app no frames while
 * another one is in front, even if it has work to do. While `users` is above 0, a clock gives them.
 */
internal object Frames : ChoreographerProvider, ChoreographerProvider.Choreographer {
  private const val LONGEST_MS = 100L

  @Volatile var users = 0
    set(value) {
      field = value
      // React Native may already wait for a frame that the screen never gives.
      if (value > 0 && waiting != null) clock.postDelayed(onClock, LONGEST_MS)
    }
  @Volatile private var waiting: FrameCallback? = null
  private lateinit var screen: Screen
  private val clock = Handler(Looper.getMainLooper())
  private val onScreen = FrameCallback { time -> give(time) }
  private val onClock = Runnable { give(System.nanoTime()) }

  /** Called on the main thread: `getInstance` returns the one of the current thread. */
  override fun getChoreographer(): ChoreographerProvider.Choreographer {
    screen = Screen.getInstance()
    return this
  }

  /** React Native waits for one frame at a time. */
  override fun postFrameCallback(callback: FrameCallback) {
    waiting = callback
    screen.postFrameCallback(onScreen)
    if (users > 0) clock.postDelayed(onClock, LONGEST_MS)
  }

  override fun removeFrameCallback(callback: FrameCallback) {
    waiting = null
    screen.removeFrameCallback(onScreen)
    clock.removeCallbacks(onClock)
  }

  private fun give(time: Long) {
    val callback = waiting ?: return
    removeFrameCallback(callback)
    callback.doFrame(time)
  }
}

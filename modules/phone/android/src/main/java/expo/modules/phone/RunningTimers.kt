package expo.modules.phone

import android.app.Application
import com.facebook.react.ReactApplication
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.ReactContext
import com.facebook.react.jstasks.HeadlessJsTaskConfig
import com.facebook.react.jstasks.HeadlessJsTaskContext

/**
 * React Native stops its timers while another app is in front or the phone is locked, unless a task like this one runs.
 * The script's half of it only waits; it ends here. All of this happens on the main thread.
 */
internal class RunningTimers(private val app: Application) {
  private var context: ReactContext? = null
  private var task = 0

  /** May be called again: a script that has started anew needs a task of its own. */
  fun begin() {
    val current = (app as? ReactApplication)?.reactHost?.currentReactContext ?: return
    val tasks = HeadlessJsTaskContext.getInstance(current)
    if (current === context && tasks.isTaskRunning(task)) return
    end()
    context = current
    Frames.users += 1 // first: React Native asks for a frame as the task starts
    task = tasks.startTask(HeadlessJsTaskConfig(TASK, Arguments.createMap(), 0, true))
  }

  fun end() {
    val old = context ?: return
    context = null
    HeadlessJsTaskContext.getInstance(old).finishTask(task)
    Frames.users -= 1
  }

  private companion object {
    /** The script knows it by this name. */
    const val TASK = "Timers"
  }
}

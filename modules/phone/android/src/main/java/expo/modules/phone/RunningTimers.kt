package expo.modules.phone

import android.app.Application
import com.facebook.react.ReactApplication
import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.ReactContext
import com.facebook.react.jstasks.HeadlessJsTaskConfig
import com.facebook.react.jstasks.HeadlessJsTaskContext

/**
 * React Native stops its timers while another app is in front or the phone is locked, unless a task
 * like this one runs. In the script, the task only waits until `end` is called here. Use it on the
 * main thread only.
 */
internal class RunningTimers(private val app: Application) {
  private var context: ReactContext? = null
  private var task = 0

  /** Can be called again: a restarted script needs a new task. */
  fun begin() {
    val current = (app as? ReactApplication)?.reactHost?.currentReactContext ?: return
    val tasks = HeadlessJsTaskContext.getInstance(current)
    if (current === context && tasks.isTaskRunning(task)) return
    end()
    context = current
    Frames.users += 1 // before the task, which requests a frame when it starts
    task = tasks.startTask(HeadlessJsTaskConfig(TASK, Arguments.createMap(), 0, true))
  }

  fun end() {
    val old = context ?: return
    context = null
    HeadlessJsTaskContext.getInstance(old).finishTask(task)
    Frames.users -= 1
  }

  private companion object {
    /** The name under which the script registers the task. */
    const val TASK = "Timers"
  }
}

package expo.modules.phone

import android.app.Application
import android.os.Handler
import android.os.Looper
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class TimersModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("PhoneTimers")

    // For work that the app still has to do shortly after it was left.
    AsyncFunction("goOnForAsync") { ms: Int ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      val timers = RunningTimers(context.applicationContext as Application)
      timers.begin()
      Handler(Looper.getMainLooper()).postDelayed({ timers.end() }, ms.toLong())
    }.runOnQueue(Queues.MAIN)
  }
}

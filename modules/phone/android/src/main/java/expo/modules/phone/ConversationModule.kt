package expo.modules.phone

import android.content.Context
import android.content.Intent
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class ConversationModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private fun service(context: Context) = Intent(context, ConversationService::class.java)

  override fun definition() = ModuleDefinition {
    Name("PhoneConversation")

    // Called again once the microphone is allowed: a service's rights are fixed when it starts, and
    // it can start only while the app is in front. The library for meetings reads the proximity
    // sensor itself, so the last parameter is unused.
    Function("begin") { title: String, text: String, _: Boolean ->
      val intent = service(context)
        .putExtra(ConversationService.TITLE, title)
        .putExtra(ConversationService.TEXT, text)
      context.startService(intent) != null
    }

    Function("end") {
      context.stopService(service(context))
    }

    OnDestroy {
      appContext.reactContext?.let { it.stopService(service(it)) }
    }
  }
}

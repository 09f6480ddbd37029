package expo.modules.phone

import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class StartModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("PhoneStart")

    Function("hasResult") {
      PhoneActivity.hasResult
    }
  }
}

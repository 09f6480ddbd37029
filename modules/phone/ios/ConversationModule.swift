import ExpoModulesCore

public final class ConversationModule: Module {
  public func definition() -> ModuleDefinition {
    Name("PhoneConversation")

    // The system lets those who talk go on behind other apps. What is left to do: no ear presses a button.
    Function("begin") { (_: String, _: String, isAtEar: Bool) in
      feelEar(isAtEar)
    }

    Function("end") {
      feelEar(false)
    }

    OnDestroy {
      feelEar(false)
    }
  }
}

/// The screen goes dark and takes no touch while something is close to it.
private func feelEar(_ isFelt: Bool) {
  DispatchQueue.main.async {
    UIDevice.current.isProximityMonitoringEnabled = isFelt
  }
}

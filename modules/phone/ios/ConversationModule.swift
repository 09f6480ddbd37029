import ExpoModulesCore

public final class ConversationModule: Module {
  public func definition() -> ModuleDefinition {
    Name("PhoneConversation")

    // iOS keeps conversations running behind other apps. Only the proximity sensor has to be turned
    // on, so that an ear presses no button.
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

/// Turns the screen off, and with it touches, while something is close to it.
private func feelEar(_ isFelt: Bool) {
  DispatchQueue.main.async {
    UIDevice.current.isProximityMonitoringEnabled = isFelt
  }
}

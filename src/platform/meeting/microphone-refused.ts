/** The user, or the system, doesn't let the app listen. */
export class MicrophoneRefused extends Error {
  override name = 'MicrophoneRefused';
}

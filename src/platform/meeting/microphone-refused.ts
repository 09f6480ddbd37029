/** The user or the system has denied the microphone. */
export class MicrophoneRefused extends Error {
  override name = 'MicrophoneRefused';
}

/** What a signed-in phone does once the app is open and at rest; loaded only then. */

import { deleteStrayVoiceFiles } from '../voice-file';
import { followTaps } from './follow-taps';
import { sendLostPhotos } from './lost-photos';
import { registerPush } from './push';
import { checkDirectUpdate } from './update-checks';

/** Gives the function that ends it. */
export function startIdleServices(isCurrent: () => boolean): () => void {
  const stop = followTaps(isCurrent);
  void registerPush();
  void checkDirectUpdate();
  void deleteStrayVoiceFiles();
  void sendLostPhotos(isCurrent);
  return stop;
}

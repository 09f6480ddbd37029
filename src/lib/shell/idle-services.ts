/** Services that start on a signed-in phone once the app is open and idle. Loaded only then. */

import { deleteStrayVoiceFiles } from '../voice-file';
import { followTaps } from './follow-taps';
import { sendLostPhotos } from './lost-photos';
import { registerPush } from './push';
import { checkDirectUpdate } from './update-checks';

/** Returns a function that stops them. */
export function startIdleServices(isCurrent: () => boolean): () => void {
  const stop = followTaps(isCurrent);
  void registerPush();
  void checkDirectUpdate();
  void deleteStrayVoiceFiles();
  void sendLostPhotos(isCurrent);
  return stop;
}

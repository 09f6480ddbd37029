import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** Keeps the screen on until the returned function is called. A device may refuse. */
export function keepAwake(tag: string): () => void {
  const begun = activateKeepAwakeAsync(tag).then(
    () => true,
    () => false,
  );
  return () =>
    void begun
      .then((isAwake) => (isAwake ? deactivateKeepAwake(tag) : undefined))
      .catch(() => undefined);
}

/**
 * Hears each key before the field that is written in. What is taken does nothing else there; keys that belong to a word
 * which an input method is putting together are left to it. The answer ends that.
 */
export function takeKeys(take: (event: KeyboardEvent) => boolean): () => void {
  const press = (event: KeyboardEvent) => {
    if (event.isComposing || event.keyCode === 229 || !take(event)) return;
    event.preventDefault();
    event.stopPropagation();
  };
  addEventListener('keydown', press, true);
  return () => removeEventListener('keydown', press, true);
}

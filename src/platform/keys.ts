/**
 * Passes each key to `take` before the focused field gets it. The field doesn't get taken keys.
 * Keys of an input method's composition are skipped. Returns the function that ends this.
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

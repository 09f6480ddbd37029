/**
 * Closes something with the Escape key although it doesn't have the focus, unless a modal window is
 * open. Returns the function that ends this.
 */
export function closeByEscape(close: () => void): () => void {
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'Escape' && !document.querySelector('[aria-modal="true"]')) close();
  };
  addEventListener('keydown', press, true); // capture phase: text fields stop their key events
  return () => removeEventListener('keydown', press, true);
}

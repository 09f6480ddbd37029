/**
 * Has the Escape key close something that stands in the page without holding the focus, unless a window above it is meant.
 * The answer ends that.
 */
export function closeByEscape(close: () => void): () => void {
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'Escape' && !document.querySelector('[aria-modal="true"]')) close();
  };
  addEventListener('keydown', press, true); // fields keep their keys to themselves
  return () => removeEventListener('keydown', press, true);
}

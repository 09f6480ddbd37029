/** Has the Escape key close something that stands above the page without taking the focus. The answer ends that. */
export function closeByEscape(close: () => void): () => void {
  const press = ({ key }: KeyboardEvent) => {
    if (key === 'Escape') close();
  };
  addEventListener('keydown', press);
  return () => removeEventListener('keydown', press);
}

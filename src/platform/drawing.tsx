export interface DrawingProps {
  /** A whole SVG document. */
  xml: string;
  size: number;
}

/**
 * Draws an SVG document. In the page it is an image of its own: names inside a document (of gradients, say) would
 * otherwise be shared by the whole page. It says nothing to screen readers.
 */
export function Drawing({ xml, size }: DrawingProps) {
  return (
    <img
      alt=""
      draggable={false}
      src={`data:image/svg+xml,${encodeURIComponent(xml)}`}
      style={{ width: size, height: size, display: 'block' }}
    />
  );
}

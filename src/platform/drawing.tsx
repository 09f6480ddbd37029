export interface DrawingProps {
  /** A whole SVG document. */
  xml: string;
  size: number;
}

const addresses = new Map<string, string>();

/** The address for an `<img>`. */
export function addressOfDrawing(xml: string): string {
  let address = addresses.get(xml);
  if (!address) {
    address = `data:image/svg+xml,${encodeURIComponent(xml)}`;
    addresses.set(xml, address);
  }
  return address;
}

/**
 * Draws an SVG document, hidden from screen readers. In the page it is an image, since ids inside
 * inline SVGs (of gradients, say) are shared by the whole page.
 */
export function Drawing({ xml, size }: DrawingProps) {
  return (
    <img
      alt=""
      draggable={false}
      src={addressOfDrawing(xml)}
      style={{ width: size, height: size, display: 'block' }}
    />
  );
}

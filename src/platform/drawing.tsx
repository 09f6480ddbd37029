export interface DrawingProps {
  /** A whole SVG document. */
  xml: string;
  size: number;
}

const addresses = new Map<string, string>();

/** For an image of the page. */
export function addressOfDrawing(xml: string): string {
  let address = addresses.get(xml);
  if (!address) {
    address = `data:image/svg+xml,${encodeURIComponent(xml)}`;
    addresses.set(xml, address);
  }
  return address;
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
      src={addressOfDrawing(xml)}
      style={{ width: size, height: size, display: 'block' }}
    />
  );
}

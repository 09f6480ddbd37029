import { encode } from 'uqr';

export interface QrCode {
  /** The number of squares on each side. */
  side: number;
  /** The dark squares as an SVG path, in which each is 1 wide. */
  path: string;
}

/** The text as a QR code; null if it is too long for one. */
export function qrCode(text: string): QrCode | null {
  try {
    const { size: side, data } = encode(text, { ecc: 'M', border: 0 });
    const squares = data.flatMap((row, y) =>
      row.map((dark, x) => (dark ? `M${x} ${y}h1v1h-1z` : '')),
    );
    return { side, path: squares.join('') };
  } catch {
    return null;
  }
}

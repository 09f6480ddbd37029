import { fileSize, openFile, type OpenFile, type Patch, patchPicked } from '@/platform/files';

/** A block ("box") of an MPEG-4 or QuickTime file. It may hold further boxes. */
interface Box {
  kind: string;
  /** Offset of the four letters that name its kind. */
  kindAt: number;
  start: number;
  end: number;
}

/** Lists the boxes in a range. The last may have no length; damage ends the list early. */
async function boxesIn(file: OpenFile, from: number, to: number): Promise<Box[]> {
  const boxes: Box[] = [];
  for (let at = from; at < to;) {
    const head = await file.read(at, 16);
    if (head.length < 8) break;
    const view = new DataView(head.buffer, head.byteOffset, head.length);
    const short = view.getUint32(0);
    const isLong = short === 1 && head.length === 16;
    const length = isLong ? view.getUint32(8) * 2 ** 32 + view.getUint32(12) : short || to - at;
    const start = at + (isLong ? 16 : 8);
    const end = at + length;
    if (end < start || end > to) break;
    boxes.push({
      kind: String.fromCharCode(...head.subarray(4, 8)),
      kindAt: at + 4,
      start,
      end,
    });
    at = end;
  }
  return boxes;
}

const EMPTY = Uint8Array.from('free', (letter) => letter.charCodeAt(0));

/**
 * Removes the location from a video. Phones store it in metadata that no player needs, so those
 * boxes are overwritten with zeros; nothing moves, and the video data stays as it is.
 */
export async function eraseLocation(uri: string): Promise<void> {
  const patches: Patch[] = [];
  const file = await openFile(uri);
  try {
    const boxes = await boxesIn(file, 0, await fileSize(uri));
    const index = boxes.find(({ kind }) => kind === 'moov');
    const parts = index ? await boxesIn(file, index.start, index.end) : [];
    for (const { kind, kindAt, start, end } of parts) {
      if (kind !== 'udta' && kind !== 'meta') continue;
      patches.push({ at: kindAt, bytes: EMPTY }, { at: start, bytes: new Uint8Array(end - start) });
    }
  } finally {
    file.close();
  }
  if (patches.length > 0) await patchPicked(uri, patches);
}

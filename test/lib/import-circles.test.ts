/*
 * Reads the source of `src/ui` as text and builds a graph of which top-level folder imports from
 * which. One test walks the graph depth first to find circles, and the other checks that the
 * shared folders `kit` and `common` don't depend on the rest.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';

/** Maps each folder of `src/ui` to the folders it imports from, each with one such import. */
function roomsOf(ui: string): Map<string, Map<string, string>> {
  const rooms = new Map<string, Map<string, string>>();
  const files = readdirSync(ui, { recursive: true, encoding: 'utf8' });
  for (const file of files.filter((name) => /\.tsx?$/.test(name))) {
    const room = file.split('/')[0]!;
    // Block comments go first, so that an import quoted in one doesn't count.
    const code = readFileSync(join(ui, file), 'utf8').replace(/\/\*[^]*?\*\//g, '');
    for (const [, target] of code.matchAll(/(?:from|import\(|require\()\s*'(\.[^']*)'/g)) {
      // For `chat/list/row.tsx`, the target `../../kit/text` becomes `kit/text`, so the other
      // folder is `kit`. A result that starts with `..` lies outside `src/ui`.
      const other = normalize(join(dirname(file), target!)).split('/')[0]!;
      if (other === room || other === '..') continue;
      rooms.set(room, (rooms.get(room) ?? new Map()).set(other, `${file} imports ${target}`));
    }
  }
  return rooms;
}

test('subject folders don’t import each other in a circle', () => {
  const rooms = roomsOf('src/ui');
  // If the scan found nothing, the search for circles would pass without checking anything.
  expect(rooms.size).toBeGreaterThan(20);
  // Folders in `free` are fully searched and lead to no circle, so they are visited once. `way`
  // holds the folders on the current path only.
  const free = new Set<string>();
  const visit = (room: string, way: string[]): void => {
    if (free.has(room)) return;
    const from = way.indexOf(room);
    if (from >= 0) {
      // With the way a, b, c and a return to b, the circle is b, c, b, and the error names the
      // imports b to c and c to b.
      const circle = [...way.slice(from), room];
      throw new Error(
        circle
          .slice(1)
          .map((next, i) => rooms.get(circle[i]!)?.get(next))
          .join('; '),
      );
    }
    for (const next of rooms.get(room)?.keys() ?? []) visit(next, [...way, room]);
    // This must wait until all imports are visited; earlier, a circle back to this folder would be
    // missed.
    free.add(room);
  };
  for (const room of rooms.keys()) visit(room, []);
});

test('kit and common import no subject folder', () => {
  const rooms = roomsOf('src/ui');
  expect([...(rooms.get('kit') ?? [])]).toEqual([]);
  expect([...(rooms.get('common')?.keys() ?? [])].filter((room) => room !== 'kit')).toEqual([]);
});

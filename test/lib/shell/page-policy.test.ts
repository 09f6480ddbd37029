import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';

/** Its content policy lets the page run no other script within itself: without this name it would start unthemed. */
test('the page may run its first script', () => {
  const page = readFileSync('public/index.html', 'utf8');
  const script = /<script>(.*?)<\/script>/s.exec(page)![1]!;
  const name = createHash('sha256').update(script).digest('base64');
  expect(page).toContain(`'sha256-${name}'`);
});

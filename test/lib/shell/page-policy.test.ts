import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';

/** The content policy allows the inline script by its hash. Without it the page starts unthemed. */
test('the content policy allows the page’s first script', () => {
  const page = readFileSync('public/index.html', 'utf8');
  const script = /<script>(.*?)<\/script>/s.exec(page)![1]!;
  const name = createHash('sha256').update(script).digest('base64');
  expect(page).toContain(`'sha256-${name}'`);
});

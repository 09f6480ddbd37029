/** Previews of linked pages. Each page is requested once per run of the app. */
import { ask } from '@/lib/ask';
import type { LinkPreviewRecord } from '@/lib/records';

/** Null: there is nothing to show. */
const answers = new Map<string, LinkPreviewRecord | null>();
const requests = new Map<string, Promise<LinkPreviewRecord | null>>();

/** Undefined as long as the server hasn't been asked. */
export const knownPreview = (url: string): LinkPreviewRecord | null | undefined => answers.get(url);

async function request(url: string): Promise<LinkPreviewRecord | null> {
  const answer = await ask('GET /link-preview', { query: { url } }).catch(() => null);
  const preview = answer?.title ? answer : null;
  answers.set(url, preview);
  requests.delete(url);
  return preview;
}

/** Never fails: a page that can't be asked for has no preview. */
export async function loadPreview(url: string): Promise<LinkPreviewRecord | null> {
  const known = answers.get(url);
  if (known !== undefined) return known;
  const asked = requests.get(url) ?? request(url);
  requests.set(url, asked);
  return asked;
}

import { ApiError } from '../api-error';
import { ask } from '../ask';

export type ShortLinkKind = 'c' | 'u';

/** Returns the id of the community or person that a link or a mention names. */
export async function resolveShortLink(kind: ShortLinkKind, name: string): Promise<string> {
  if (!/^[A-Za-z0-9_@-]{2,64}$/.test(name)) {
    throw new ApiError(404, kind === 'u' ? 'user_not_found' : 'chat_not_found');
  }
  const { id } = await ask('GET /resolve', { query: { kind, ref: name } });
  return id;
}

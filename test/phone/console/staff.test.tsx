/*
 * Puts a reported message, a request for verification and a request to change a device on the
 * local server, then opens the staff's pages one after another as a platform admin. Each page has
 * to show one expected text, which is enough to prove that it loads and renders.
 */
import { act } from '@testing-library/react-native';
import type { Href } from 'expo-router';
import { router } from '@/lib/navigation';
import { askForChange } from '../../../server/api/device-link';
import { report } from '../../../server/api/report';
import { askForReview } from '../../../server/api/verification';
import { serverForAll } from '../../local-server';
import { findInList, signOut, visit } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

test('the staff’s screens render on phones', async () => {
  server.user('eva', { platformAdmin: true });
  const { seq } = server.write('lobby', 'bob', 'buy my coins');
  const target = { kind: 'message', id: String(seq), chat: 'lobby', seq } as const;
  report(server.world, { id: 'rp_1', by: 'u_tom', reason: 'spam', comment: 'Again', target });
  askForReview(server.world, 'u_bob', 'snapchat', 'bob.snaps');
  askForChange(server.world, 'u_bob', { deviceClass: 'tv', reason: 'It broke' });

  await visit(server, 'eva', '/admin/stats');
  await findInList('Online now');
  for (const [address, text] of [
    ['reports', 'buy my coins'],
    [`chat/lobby?seq=${seq}`, 'buy my coins'],
    ['features', 'Kelvor ads'],
    ['verify', /bob\.snaps/],
    ['provider/instagram', 'Where the code can appear'],
    ['rules/lobby', 'Save requirements'],
    ['device-changes', 'It broke'],
    ['capture-programs', 'OBS Studio'],
  ] as const) {
    // replace keeps the pages from piling up, so a text isn't found on an earlier one left open
    // below.
    act(() => router.replace(`/admin/${address}` as Href));
    await findInList(text);
  }
});

/*
 * Checks how the app's hooks turn the server's feature map into switches, and how the assistant of
 * a chat is chosen, cached and asked for again. Modules that depend on the server's address are
 * required inside functions, once beforeAll has set that address; a plain import would load them
 * too early. The tests share one server and one set of modules, so what a test publishes stays in
 * force until the next publish.
 */
import { act, render, renderHook, screen } from '@testing-library/react-native';
import { ExpoRoot } from 'expo-router';
import { getMockContext } from 'expo-router/build/testing-library/mock-config';
import { useState } from 'react';
import { Text } from 'react-native';
import { BRAND } from '@/lib/brand';
import type { FeatureMapRecord } from '@/lib/records';
import { type LocalServer, startServer } from '../../server';

let server: LocalServer;
beforeAll(async () => {
  server = await startServer();
  BRAND.api = server.api; // the app reads it once, as its modules load
});
// The logout comes first, while there is still a server to answer it.
afterAll(async () => {
  await store().logout();
  await server.close();
});

const store = () => require('@/lib/store') as typeof import('@/lib/store');

const modules = () => ({
  ...(require('@/lib/features') as typeof import('@/lib/features')),
  ...(require('@/lib/assistant') as typeof import('@/lib/assistant')),
  ...(require('@/lib/store/state') as typeof import('@/lib/store/state')),
});

// Expected values stand in the order payments, capture control, earnings. A 1 doesn't count as
// true. Earnings follow payments when has_earnings is missing, as in the fourth case, but
// has_earnings: true opens them alone.
test.each<[string, FeatureMapRecord, (boolean | undefined)[]]>([
  ['nothing is on before the first answer', {}, [false, false, false]],
  ['only true is on', { features: { payments: 1 }, has_earnings: false }, [false, false, false]],
  ['earnings stay open without payments', { has_earnings: true }, [false, false, true]],
  [
    'a device control needs its switch',
    { features: { payments: true }, device_controls: { capture: true } },
    [true, false, true],
  ],
  [
    'a device control with its switch is on',
    { features: { device_enforcement: true }, device_controls: { capture: true } },
    [false, true, false],
  ],
])('%s', (_case, { features, device_controls, has_earnings }, expected) => {
  const { publish, useDeviceControl, useEarningsAccess, useFeature } = modules();
  publish({
    features: features ?? {},
    device_controls: device_controls ?? undefined,
    has_earnings,
  });
  const { result } = renderHook(() => [
    useFeature('payments'),
    useDeviceControl('capture'),
    useEarningsAccess(),
  ]);
  expect(result.current).toEqual(expected);
});

test('a chat shows its own assistant, whatever a late answer about another chat says', async () => {
  server.join('law', 'ann');
  server.join('tax', 'ann');
  server.chat('law', { bot: server.user('lex').id });
  server.chat('tax', { bot: server.user('max').id });
  const { publish, useAssistant } = modules();
  await store().finishDeviceLogin({ token: server.signIn('ann'), needs_profile: false });

  // Replaced by the component's own setter on its first render, so that the test can change the
  // chat from outside.
  let show = (_chat: string) => {};
  function Lesson() {
    const [chat, setChat] = useState('law');
    show = setChat;
    return <Text>{`${chat}: ${useAssistant(chat, 'ask')?.name ?? 'nobody'}`}</Text>;
  }
  // The answer about 'law' is kept back until 'tax' is on the screen, so it arrives for a chat
  // that is no longer shown.
  const held = server.hold('GET /chats/law/bot-info');
  render(<ExpoRoot context={getMockContext({ index: Lesson })} location="/" />);
  await held.arrived;
  act(() => show('tax'));
  await screen.findByText('tax: Max');
  held.release();

  // A newly published map drops the known assistant at once, and it is asked for again. That makes
  // the second of the two requests counted below.
  act(() => publish({ features: { ai_assistant_setup: true } }));
  expect(screen.getByText('tax: nobody')).toBeTruthy();
  await screen.findByText('tax: Max');
  expect(server.seen('GET /chats/tax/bot-info')).toHaveLength(2);

  // Going to 'law' and back asks about 'tax' once more. The cached name shows until the refusal
  // arrives, which then removes it.
  server.refuse('GET /chats/tax/bot-info', 403, 'not_member');
  act(() => show('law'));
  act(() => show('tax'));
  expect(screen.getByText('tax: Max')).toBeTruthy(); // from the cache
  await screen.findByText('tax: nobody');
});

import type { SignalInput, SignalRecord } from '../../../src/lib/records';
import { computeSignal } from '../../../src/lib/signal/compute';
import { addChat, type World } from '../../world';
import { speakers } from '../cast';
import { avatar, HOUR, leaveUnread, people, tell } from '../scenery';

type Ideas = [
  hoursAgo: number,
  symbol: string,
  side: SignalInput['side'],
  entry: number,
  stop: number,
  targets: number[],
  became: Partial<SignalRecord>,
  note?: string,
][];

const IDEAS: Ideas = [
  [330, 'EURUSD', 'buy', 1.0812, 1.0775, [1.085, 1.0891], { status: 'tp2' }],
  [290, 'BTC/USD', 'sell', 67_250, 68_900, [65_000, 63_500, 61_000], { status: 'tp3' }],
  [240, 'USDJPY', 'buy', 151.34, 150.6, [152.4], { status: 'sl' }],
  [
    200,
    'XAGUSD',
    'sell',
    30.15,
    30.9,
    [29.2, 28.4],
    { status: 'closed', status_note: 'قبل الخبر' },
  ],
  [160, 'TSLA', 'buy', 182.5, 176, [191, 204], { status: 'cancelled' }, 'فقط بعد اختراق 183'],
  [96, 'US500', 'buy', 5310, 5262, [5372, 5440], { status: 'tp1', be: true, sl: 5310, sl_pct: 0 }],
  [50, 'GBPUSD', 'sell', 1.2745, 1.2801, [1.2662, 1.2588, 1.251], { status: 'tp1' }],
  [26, 'NAS100', 'buy', 18_640, 18_420, [18_900], { status: 'open' }, 'مخاطرة نصف المعتاد'],
  [3, 'USOIL', 'buy', 78.4, 76.9, [80.2, 82.5], { status: 'open', order: 'limit' }],
];

/** Trading signals in every state they can be in. */
export function signals(world: World, longAgo: number) {
  const chat = addChat(world, {
    id: 'c_signals',
    kind: 'community',
    format: 'channel',
    title: 'توصيات البيان',
    about: 'أفكار تداول للتعلّم، مع متابعة كل منها حتى نهايتها.',
    avatar: avatar(world, 63),
    handle: 'bayan_signals',
    brand: 'br_bayan',
    createdBy: 'u_layla',
    createdAt: longAgo,
    furtherMembers: 3120,
    signals: true,
  });
  const team = { u_layla: { role: 'owner' }, u_omar: { role: 'admin' } } as const;
  people(chat, team, ['u_sam', ...speakers('ar')], longAgo);
  for (const [hoursAgo, symbol, side, entry, stop, targets, became, note = ''] of IDEAS) {
    const worked = computeSignal({
      symbol,
      side,
      entry,
      sl: { mode: 'price', value: stop },
      tps: targets.map((value) => ({ mode: 'price', value })),
      rr: null,
      order: 'market',
      note,
    });
    const changedAt = world.now() - (hoursAgo / 2) * HOUR;
    const signal = { ...worked, status_at: became.status === 'open' ? null : changedAt, ...became };
    const sender = hoursAgo % 20 === 0 ? 'u_layla' : 'u_omar';
    tell(world, chat, [[hoursAgo * 60, sender, '', { kind: 'signal', signal }]]);
  }
  leaveUnread(chat, { u_sam: 2 });
}

/*
 * Tests how a computer is linked through a phone: the proof that both share a network, the label
 * for a location, and the computer's wait for approval. The proof tests run against the local test
 * server with a mocked native network module. The wait takes its answers from a mocked desktop
 * shell on a fake clock. The tested modules are loaded through `require`, so that the server's
 * address can be set first.
 */
import { BRAND } from '@/lib/brand';
import type { DeviceLinkRecord } from '@/lib/records';
import { serverForAll } from '../local-server';

const mockShell = {
  beginLink: jest.fn(),
  pollLink: jest.fn(),
  closeLink: jest.fn(),
};
// Jest hoists this call above the constants and lets the factory name outer variables that begin
// with `mock`. The getter reads `mockShell` on access, so the factory may run before the constant
// is set.
jest.mock('@/platform/desktop', () => ({
  get desktop() {
    return mockShell;
  },
  isDesktop: false,
  desktopRequestUrl: (url: string) => url,
}));

const mockProve = jest.fn();
let mockHasLan = true;
jest.mock('@/platform/local-network', () => ({
  // Looks at `mockHasLan` on each call, so a test can take the native module away and give it
  // back.
  networkProof: () => (mockHasLan ? mockProve : null),
  mayUseNetwork: async () => true,
}));

const server = serverForAll();
let links: typeof import('@/lib/device-link');
beforeAll(async () => {
  BRAND.api = server.api; // read once, as the module loads
  links = require('@/lib/device-link');
  await (require('@/lib/api') as typeof import('@/lib/api')).setToken(server.signIn('ann'));
});

describe('the proof that phone and computer share a network', () => {
  // Changes the phone's copy alone; the server keeps the link as it was created.
  const linkWith = async (change: Partial<DeviceLinkRecord> = {}) => {
    const { id } = server.askForLink('ann');
    return { ...(await links.getDeviceLink(id)), ...change };
  };
  const challenges = () => server.seen('POST /me/device-links/:id/challenge').length;

  test('comes from the first address that answers', async () => {
    const link = await linkWith({ addresses: ['10.0.0.7', '192.168.0.0', '172.16.1.1'] });
    mockProve.mockRejectedValueOnce(new Error('nobody')).mockResolvedValueOnce('proof');
    expect(await links.localProof(link)).toBe('proof');
    // The third address isn't tried once the second has given a proof.
    expect(mockProve.mock.calls.map(([address]) => address)).toEqual(['10.0.0.7', '192.168.0.0']);
    expect(JSON.parse(mockProve.mock.calls[0][2])).toMatchObject({ id: link.id });
  });

  test.each(['172.32.0.1', '192.168.01.1', '10.0.0.256', '8.8.8.8', '127.0.0.1', '10.0.0', ''])(
    'isn’t requested from the address "%s"',
    async (address) => {
      const before = challenges();
      const link = await linkWith({ addresses: ['10.0.0.7', address] });
      expect(await links.localProof(link)).toBeUndefined();
      expect(challenges()).toBe(before);
    },
  );

  test('needs the native module, and a challenge for this very link', async () => {
    mockHasLan = false;
    expect(await links.localProof(await linkWith())).toBeUndefined();
    mockHasLan = true;
    await expect(links.localProof(await linkWith({ public_key: 'other' }))).rejects.toMatchObject({
      code: 'link_local_required',
    });
    await expect(links.getDeviceLink('../sessions')).rejects.toMatchObject({ status: 410 });
  });
});

test('a location is named by its known parts', () => {
  expect(links.locationLabel('Madrid', 'ES')).toBe('Madrid, Spain');
  expect(links.locationLabel(null, 'FR')).toBe('France');
  expect(links.locationLabel('Madrid')).toBe('Madrid');
  expect(links.locationLabel(undefined, '??')).toBe('??');
});

describe('the wait for the phone', () => {
  const end = { failed: jest.fn(), lapsed: jest.fn() };
  const pending = { status: 'pending' };
  const lost = { error: 'server_error', status: 500 };

  /** Gives these answers one after another; returns the number of requests. */
  async function wait(...answers: object[]) {
    const { awaitApproval } =
      require('@/lib/device-link-desktop') as typeof import('@/lib/device-link-desktop');
    jest.useFakeTimers();
    // Drops answers left over from an earlier wait; once the given ones run out, the link stays
    // pending.
    mockShell.pollLink.mockReset().mockResolvedValue(pending);
    for (const answer of answers) mockShell.pollLink.mockResolvedValueOnce(answer);
    end.failed.mockReset();
    end.lapsed.mockReset();
    const stop = awaitApproval('dl_1', end);
    // Leaves room for one poll after 800 ms and one each 1,700 ms from then on, two more than
    // there are answers.
    await jest.advanceTimersByTimeAsync(800 + 1_700 * (answers.length + 1));
    stop();
    jest.useRealTimers();
    return mockShell.pollLink.mock.calls.length;
  }

  test('continues after two failures in a row and ends after three', async () => {
    // The pending answer between the failures restarts their count. Five answers and two further
    // polls make seven.
    expect(await wait(lost, lost, pending, lost, lost)).toBe(7);
    expect(end.failed).not.toHaveBeenCalled();
    // The span would allow five polls, so three show that the wait has ended.
    expect(await wait(lost, lost, lost)).toBe(3);
    expect(end.failed).toHaveBeenCalledTimes(1);
  });

  test('ends when the phone declines and when the link has expired', async () => {
    expect(await wait(pending, { status: 'rejected' })).toBe(2);
    expect(end.failed).toHaveBeenCalledWith('The link request was declined.');
    expect(await wait({ error: 'link_expired', status: 410 })).toBe(1);
    expect(end.lapsed).toHaveBeenCalledTimes(1);
  });
});

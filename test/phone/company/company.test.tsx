/*
 * Runs the whole app against a local server to test how companies are created, shown and managed,
 * and how an ad is paid for. The tests sign in as ann and work the screens by their labels.
 * Results are read in three places: the screen, the server's records and the bodies of the
 * requests it has seen. Lost answers and refusals have to be arranged before the press they are
 * meant for, because they apply to a request that is still to come.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router } from '@/lib/navigation';
import { cacheFolder } from '@/platform/files';
import type { Brand } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, goBack, goTo, openApp, screens, signIn, signOut } from '../whole-app';

/**
 * The name starts with mock because Jest moves jest.mock above the imports and lets its factory
 * refer to outer variables with that prefix. The factory reads it when the picker is launched, by
 * which time it is set.
 */
const mockPick = jest.fn();
jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: async () => ({ assets: mockPick() }),
}));

const server = serverForAll();
afterEach(signOut);

const button = (name: string | RegExp) => screen.getByRole('button', { name });
const write = (label: string | RegExp, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);
const bodies = (call: Parameters<typeof server.seen>[0]) =>
  server.seen(call).map(({ body }) => body);

/**
 * Puts a company straight into the server's world, without a request. The change is spread last
 * and so replaces any default, such as ann as the sole manager. The page's address follows from
 * the handle: br_page gets br_page_page and opens at /brand/br_page_page, while the management
 * goes by the id.
 */
function company(id: string, change: Partial<Brand> = {}) {
  server.world.brands.set(id, {
    id,
    name: 'Olive Tree',
    handle: `${id}_page`,
    avatar: null,
    verified: true,
    about: '',
    managers: [server.user('ann').id],
    ...change,
  });
}

async function open(place: string): Promise<void> {
  openApp(server, '/chats');
  await signIn(server, 'ann');
  goTo(place);
}

/** Picks a photo, and waits until it shows and so can be sent. */
async function choosePhoto(): Promise<void> {
  const photo = `${cacheFolder()}logo.jpg`;
  fs.writeFileSync(fileURLToPath(photo), '900x900');
  mockPick.mockReturnValue([{ uri: photo, width: 900, height: 900 }]);
  fireEvent.press(button('Change photo'));
  // The query throws while no element has this size, and waitFor tries again until one shows the
  // picked file.
  const shown = () => screen.UNSAFE_getAllByProps({ size: 82 })[0]?.props.uri as string | null;
  await waitFor(() => expect(shown()).toMatch(/^file:/));
}

describe('a new company', () => {
  test('is created once, even if the first answer is lost and its photo fails', async () => {
    await open('/brand/new');
    await screen.findByLabelText('Company name');
    write('Company name', ' a ');
    // The handle is cleaned while it is typed: capitals become small, the hyphen goes and the
    // Arabic zero becomes 0. With ' a ' as the name, one letter between spaces, the company can't
    // be created yet.
    write('Company handle', 'My-Sh٠p');
    expect(screen.getByLabelText('Company handle').props.value).toBe('mysh0p');
    expect(button('Create company')).toBeDisabled();
    write('Company name', ' My shop ');
    await choosePhoto();

    // Two failures meet in one press: the company is made but its answer is lost, and then its
    // photo is refused. The button turning into Save shows that the form knows the company exists,
    // so the next press completes it rather than making another.
    server.loseAnswer('POST /brands');
    server.refuse('POST /media', 400, 'bad_file');
    fireEvent.press(button('Create company'));
    await screen.findByText('Something went wrong. Try again');
    await waitFor(() => expect(button('Save')).toBeEnabled());
    server.loseAnswer('POST /media');
    fireEvent.press(button('Save'));
    await waitFor(() => expect(address()).toMatch(/^\/brand\/manage\/br_/));
    // The form has been replaced and not covered, so going back can't lead to a form for a company
    // that already exists.
    expect(screens()).toEqual(['(tabs)', 'brand/manage/[id]']);
    const made = [...server.world.brands.values()].filter(({ handle }) => handle === 'mysh0p');
    expect(made).toEqual([
      expect.objectContaining({ name: 'My shop', avatar: expect.any(String) }),
    ]);
  });

  test('reports that its handle is taken', async () => {
    company('br_other', { handle: 'olive', managers: ['u_bob'] });
    await open('/brand/new');
    await screen.findByLabelText('Company name');
    write('Company name', 'Olive');
    write('Company handle', 'olive');
    fireEvent.press(button('Create company'));
    await screen.findByText('This handle is unavailable');
  });
});

test('a company’s page offers for each group the step that fits the user', async () => {
  company('br_page', { managers: ['u_bob'] });
  // The titles start with the company's name, which the page leaves out: 'Olive Tree | Oil' is
  // shown as Oil.
  const list = (id: string, title: string, change = {}) =>
    server.chat(id, { title: `Olive Tree | ${title}`, brand: 'br_page', ...change });
  list('p_open', 'Oil');
  list('p_asks', 'Harvest', { visibility: 'request' });
  list('p_mine', 'Press');
  server.join('p_mine', 'ann');
  list('p_hidden', 'Accounts', { visibility: 'private' });
  // A ban keeps the group in the list but turns its button off, unlike the private group, which
  // isn't listed at all.
  list('p_barred', 'Cellar').banned.add('u_ann');
  list('p_paid', 'Letters', { accessMode: 'subscribers' });
  await open('/brand/br_page_page');

  await screen.findByText('Oil');
  expect(screen.queryByText('Accounts')).toBeNull();
  expect(screen.queryByLabelText('Search groups and channels')).toBeNull();
  expect(button(/^Cellar, .*Access blocked$/)).toBeDisabled();
  // getByRole throws when nothing matches, so the bare call is itself the check.
  button('Open, Press');
  fireEvent.press(button('Request, Harvest'));
  await screen.findByRole('button', { name: /^Harvest, .*Pending$/ });
  await waitFor(() => expect(said()).toMatch(/^Join request sent/));

  fireEvent.press(button('Join, Letters'));
  await waitFor(() => expect(address()).toBe('/group/p_paid'));
  goBack();
  fireEvent.press(await screen.findByRole('button', { name: 'Join, Oil' }));
  await waitFor(() => expect(address()).toBe('/chat/p_open'));
});

test('more than eight groups can be searched, by their own names and handles', async () => {
  company('br_many');
  for (let i = 1; i <= 9; i += 1) {
    const handle = `grove_${i}`;
    server.chat(`m_${i}`, { title: `Olive Tree | Grove ${i}`, handle, brand: 'br_many' });
  }
  await open('/brand/br_many_page');
  await screen.findByText('Grove 9');
  // The search ignores the at sign and the capitals and reads the Arabic digit as 3, so the text
  // amounts to grove_3 and matches one group of the nine.
  write('Search groups and channels', '@GROVE_٣');
  expect(screen.getAllByText(/^Grove/)).toHaveLength(1);
  // This text is part of the company's handle, but of no group's title or handle, so it must find
  // nothing.
  write('Search groups and channels', 'br_many');
  screen.getByText('No results');
});

test('a deleted company disappears from its page; one that fails to reload stays', async () => {
  company('br_gone');
  await open('/brand/br_gone_page');
  await screen.findByText('No groups or channels to show');
  // Returning to the page makes it load its company again. Waiting for the other address makes
  // sure that the page was really left.
  const comeBack = async () => {
    goTo('/terms');
    await waitFor(() => expect(address()).toBe('/terms'));
    goBack();
  };
  // A failed load doesn't tell whether the company still exists, so the old content stays beside
  // the error. Only the answer for a deleted company clears it.
  server.refuse('GET /brands/:id', 500, 'server_error');
  await comeBack();
  await screen.findByText('Something went wrong. Try again');
  screen.getByText('No groups or channels to show');
  server.world.brands.delete('br_gone');
  await comeBack();
  await screen.findByText('Company unavailable');
  expect(screen.queryByText('No groups or channels to show')).toBeNull();
});

describe('the management', () => {
  test('keeps typed texts while groups are linked, and saves limits as numbers', async () => {
    company('br_own');
    server.chat('o_1', { title: 'Pruning', kind: 'group' });
    server.join('o_1', 'ann', { role: 'owner' });
    await open('/brand/manage/br_own');
    await waitFor(() => expect(appStore().useStore.getState().chats).toHaveProperty('o_1'));
    const link = await screen.findByRole('switch', { name: /Pruning/ });
    write('Company name', 'Olive & Daughters');
    fireEvent.press(link);
    await waitFor(() => expect(screen.getByRole('switch')).toBeChecked());
    expect(screen.getByLabelText('Company name').props.value).toBe('Olive & Daughters');
    expect(server.chat('o_1').brand).toBe('br_own');
    server.world.brands.get('br_own')!.about = 'Oil since 1911'; // written by another manager
    const save = screen.getAllByRole('button', { name: 'Save' })[0]!;
    await waitFor(() => expect(save).toBeEnabled());
    fireEvent.press(save);
    await waitFor(() => expect(said()).toBe('Company profile saved'));
    // The typed name goes out with the about text from the server, although that was written after
    // the page had opened. Sending the empty text loaded at first would have wiped out the other
    // manager's words.
    expect(bodies('PATCH /brands/br_own')).toEqual([
      { name: 'Olive & Daughters', about: 'Oil since 1911' },
    ]);

    const limit = 'Monthly limit in USD, 0 means unlimited';
    await screen.findByLabelText(`${limit}, Pruning`);
    // The comma counts as a decimal point, so '12,5' is sent as the number 12.5. The refusal
    // leaves the text in the field, and the second press sends the same limit again.
    write(`${limit}, Pruning`, '12,5');
    server.refuse('PUT /brands/br_own/chats/o_1/budget', 400, 'bad_month_limit');
    fireEvent.press(button('Save, Pruning'));
    await waitFor(() => expect(said()).toBe('Enter a valid monthly limit.'));
    await waitFor(() => expect(button('Save, Pruning')).toBeEnabled());
    fireEvent.press(button('Save, Pruning'));
    await waitFor(() => expect(button('Save, Pruning')).toBeDisabled());
    expect(bodies('PUT /brands/br_own/chats/o_1/budget')).toEqual([
      { month_limit: 12.5 },
      { month_limit: 12.5 },
    ]);
  });

  test('uploads a photo once, however often the profile is saved', async () => {
    company('br_photo');
    await open('/brand/manage/br_photo');
    await screen.findByLabelText('Company name');
    await choosePhoto();
    const before = server.seen('POST /media').length;
    const save = () => screen.getAllByRole('button', { name: 'Save' })[0]!;
    server.refuse('PATCH /brands/br_photo', 400, 'bad_name');
    // Only the first save is refused. The company doesn't have the photo yet, so the second body
    // carries avatar_key again; that save succeeds, and the third has nothing new to send about
    // the photo. This gives true, true, false.
    for (const times of [1, 2, 3]) {
      fireEvent.press(save());
      await waitFor(() => expect(server.seen('PATCH /brands/br_photo')).toHaveLength(times));
      await waitFor(() => expect(save()).toBeEnabled());
    }
    const sent = bodies('PATCH /brands/br_photo') as { avatar_key?: string }[];
    expect(sent.map((body) => 'avatar_key' in body)).toEqual([true, true, false]);
    expect(server.seen('POST /media')).toHaveLength(before + 2);
  });

  test('is open to managers only, and only the owner can change managers', async () => {
    server.user('bob');
    // The order of the managers matters: ann comes second in br_staff and isn't offered Add
    // manager, while in br_mine she comes first and is.
    company('br_staff', { managers: ['u_bob', 'u_ann'] });
    company('br_closed', { managers: ['u_bob'] });
    company('br_mine');
    await open('/brand/manage/br_closed');
    await screen.findByText('You don’t have permission to do this');
    act(() => router.replace('/brand/manage/br_staff' as never));
    await screen.findByText('\u2066@ann_user\u2069');
    expect(screen.queryByText('Add manager')).toBeNull();

    act(() => router.replace('/brand/manage/br_mine' as never));
    await screen.findByText('No additional managers.');
    write('Manager’s username', ' nobody ');
    fireEvent.press(button('Add manager'));
    await waitFor(() => expect(said()).toBe('No active user was found with that username.'));
    await waitFor(() => expect(button('Add manager')).toBeEnabled());
    write('Manager’s username', '@bob_user');
    fireEvent.press(button('Add manager'));
    fireEvent.press(await screen.findByRole('button', { name: 'Remove manager, Bob' }));
    await screen.findByText('No additional managers.');
    expect(server.world.brands.get('br_mine')?.managers).toEqual(['u_ann']);
  });
});

test('an ad is paid from the wallet, and stopping it refunds what it hasn’t spent', async () => {
  server.world.features.ads = true;
  server.chat('a_1', { title: 'Beekeepers', kind: 'group' });
  server.join('a_1', 'ann', { role: 'owner' });
  const { bookInWallet, walletBalance } =
    require('../../../server/api/wallet') as typeof import('../../../server/api/wallet');
  bookInWallet(server.world, 'u_ann', { kind: 'free', amount: 30 as never });
  await open('/ads');

  fireEvent.press(await screen.findByRole('button', { name: 'New ad' }));
  await screen.findByLabelText('Ad title');
  const submit = button('Submit for review');
  fireEvent.press(submit);
  expect(said()).toBe('Choose a community to promote');
  write('Ad title', ' Honey\u202e '); // answers come back without this direction mark
  // Leaving the field keeps just the amount, written with two decimals. The views follow from it:
  // 12.50 dollars at 500 views per dollar make 6,250.
  write('Budget in US dollars', 'US$ 12,50 each');
  fireEvent(screen.getByLabelText('Budget in US dollars'), 'blur');
  expect(screen.getByLabelText('Budget in US dollars').props.value).toBe('12.50');
  screen.getByText(/Views: 6,250\. The cost is reserved from your wallet/);
  fireEvent.press(await screen.findByRole('radio', { name: 'Beekeepers' }));
  // The server takes the ad but the app isn't told, and the button is pressed twice besides. There
  // must still be a single request, so the app has to find the ad on the server instead of sending
  // it again.
  server.loseAnswer('POST /ads');
  fireEvent.press(submit);
  fireEvent.press(submit);
  await waitFor(() => expect(said()).toMatch(/^We received your ad/));
  await screen.findByText('Views: 0 · Spent $0.00 of $12.50');
  expect(bodies('POST /ads')).toEqual([
    { title: 'Honey\u202e', body: '', budget_usd: 12.5, chat: 'a_1' },
  ]);
  expect(walletBalance(server.world, 'u_ann')).toBe(17.5);

  fireEvent.press(button('Stop ad, Honey'));
  const dialog = await screen.findByText(/^This permanently stops the ad/);
  expect(dialog).toBeOnTheScreen();
  // The stop loses its answer too. Nothing has been spent, so the whole budget comes back: 17.50 +
  // 12.50 = 30, whereas a second refund would give 42.50.
  server.loseAnswer('POST /ads/:id/stop');
  fireEvent.press(screen.getAllByRole('button', { name: 'Stop ad' }).at(-1)!);
  await waitFor(() => expect(said()).toMatch(/^Ad stopped/));
  await screen.findByText('Ended');
  expect(screen.queryByRole('button', { name: /Stop ad/ })).toBeNull();
  expect(walletBalance(server.world, 'u_ann')).toBe(30);
});

/*
 * Plays through voice rooms with up to three people, each in a page of their own: who may speak,
 * how the chat scrolls, and what happens on leaving, refusal or lost answers. Some tests let ann
 * start the room through the page; others set a live room directly on the server and need no
 * host's page. Members must have joined the chat before their pages open. Microphones are checked
 * by counting the open ones as well as those ever opened, since a button's label alone wouldn't
 * prove that one was closed.
 */
import type { Page } from '@playwright/test';
import type { LocalServer } from '../../../server/index';
import { newAudience } from '../../../server/lively/voice-room';
import { button, en, toRead } from '../conversation.mts';
import { expect, microphones, test } from '../people.mts';

const START = en['dialog.startVoice'];
const [hand, lower, leave] = [
  en['room.raiseHandId'],
  en['room.lowerHandId'],
  en['chat.leave'],
] as const;
const [unmute, mute] = [en['room.unmuteMicrophoneId'], en['room.muteMicrophoneId']] as const;
const notice = (page: Page, text: string) => page.getByText(text, { exact: true }).first();
const speakers = (page: Page, count: number) =>
  page.getByText(`${en['room.speakersId']}${count})`, { exact: true });

const letIn = (server: LocalServer) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.join('lobby', 'cat');
};

async function startRoom(page: Page) {
  await button(page, START).click();
  await button(page, en['dialog.start']).click();
  // The host counts as the first speaker, so a count of 1 shows that the room is running.
  await expect(speakers(page, 1)).toBeVisible();
}

async function choose(page: Page, mode: string) {
  await toRead(page);
  await button(page, en['room.microphonesId']).click();
  await toRead(page);
  await button(page, mode).click();
  await expect(page.getByText(mode).first()).toBeVisible();
}

test('the host lets people speak, and the room’s rules apply', async ({ server, visitAs }) => {
  letIn(server);
  const ann = await visitAs('ann', '/chat/lobby');
  await startRoom(ann);
  const bob = await visitAs('bob', '/room/lobby');
  const cat = await visitAs('cat', '/room/lobby');

  // Bob raises his hand. The host's answer puts him on stage with the microphone off.
  await button(bob, hand).click();
  await expect(button(bob, lower)).toBeVisible();
  // Pressed by key, so the focus is on this button when it disappears. The check for a focus below
  // depends on that.
  await button(ann, `${en['room.allowToSpeakId']}: Bob`).press('Enter');
  await expect(speakers(cat, 2)).toBeVisible();
  await expect(button(ann, `${en['room.allowToSpeakId']}: Bob`)).toHaveCount(0);
  // She keeps a focus, although the card has disappeared with the last hand.
  await expect(ann.locator(':focus')).toHaveCount(1);
  // Being let on stage must not touch the microphone: `ever` is still 0, so it wasn't even opened
  // for a moment.
  expect(await microphones(bob)).toEqual({ open: 0, ever: 0 });
  await button(bob, unmute).click();
  await expect(button(bob, mute)).toBeVisible();
  expect(await microphones(bob)).toEqual({ open: 1, ever: 1 });

  // The ring around a speaker stays while they speak, without further events.
  const ring = ann
    .getByRole('button', { name: 'Bob', exact: true })
    .locator('[style*="opacity: 1"]');
  await expect(ring).toHaveCount(1);
  // Two seconds without a new event would be enough to reveal a ring that goes out on a timer.
  await ann.waitForTimeout(2_000);
  await expect(ring).toHaveCount(1);

  // Cat's hand is up when the rule changes: she is refused, and bob leaves the stage.
  await button(cat, hand).click();
  await expect(button(cat, lower)).toBeVisible();
  await choose(ann, en['room.onlyTheAdminCanSpeak']);
  // Ann and bob were two speakers; now ann alone is left.
  await expect(speakers(cat, 1)).toBeVisible();
  for (const page of [bob, cat]) await expect(button(page, hand)).toBeDisabled();
  // Polls, since the microphone may close a little after the stage has changed. `ever` stays 1
  // because it also counts closed ones.
  await expect.poll(() => microphones(bob)).toEqual({ open: 0, ever: 1 });

  // A blocked user stays a listener even when everybody may speak.
  await ann.getByRole('button', { name: 'Bob', exact: true }).click();
  await button(ann, en['room.blockMicrophoneId']).click();
  await expect(button(bob, en['room.theAdminBlockedYourMicrophoneId'])).toBeDisabled();
  await choose(ann, en['room.everyoneCanSpeakId']);
  await button(cat, hand).click();
  // The two speakers are ann and cat. If the block had been lifted with the new rule and bob were
  // on stage, there would be three.
  await expect(speakers(bob, 2)).toBeVisible();

  // A text is sent to the chat and shows in the room.
  await bob.getByLabel(en['room.writeInChatId']).fill('hello there');
  await bob.keyboard.press('Enter');
  await expect(ann.getByText('hello there')).toBeVisible();
  // Types without choosing the field again, so this passes only if the focus has stayed there
  // after the first text. The line break at the end sends the text.
  await bob.keyboard.type('and here\n');
  await expect(ann.getByText('and here')).toBeVisible();

  // Everybody gets a notice of the end and leaves the room.
  await button(ann, en['room.endRoomId']).click();
  // The three checks start together. One after another, a notice could be gone from the last page
  // before its turn came.
  const told = [ann, bob, cat].map(async (page) => {
    await expect(notice(page, en['room.theVoiceRoomHasEndedId'])).toBeVisible();
    await expect(page).not.toHaveURL(/\/room\//);
  });
  await Promise.all(told);
});

test('the room’s chat follows new messages, unless the user has scrolled up', async ({
  server,
  visitAs,
}) => {
  letIn(server);
  server.fill('lobby', ['ann'], 40); // more than the room shows
  server.chat('lobby', { room: { live: true, mode: 'open', banned: [] } });
  const bob = await visitAs('bob', '/room/lobby');
  const strip = bob.getByLabel(en['room.chatId'], { exact: true });
  // The colon and the end of the line fix the whole text: 'mine' matches ': mine' but not ': and
  // mine'.
  const line = (text: string) => strip.getByText(new RegExp(`: ${text}$`));
  await expect(line('40')).toBeInViewport();
  for (const text of ['one', 'two', 'three']) {
    server.write('lobby', 'ann', text);
    await expect(line(text)).toBeInViewport();
  }
  const input = bob.getByLabel(en['room.writeInChatId']);
  for (const text of ['mine', 'and mine']) {
    await input.fill(text);
    await input.press('Enter');
    await expect(line(text)).toBeInViewport();
  }

  await strip.hover();
  await bob.mouse.wheel(0, -300);
  await expect(line('and mine')).not.toBeInViewport();
  await expect(line('35')).toBeInViewport();
  const before = await line('35').boundingBox();
  for (const text of ['four', 'five', 'six']) {
    server.write('lobby', 'ann', text);
    // Waits until the line exists, though out of view. Comparing the boxes earlier would prove
    // nothing about new messages.
    await expect(line(text)).toBeAttached();
  }
  expect(await line('35').boundingBox()).toEqual(before);
  await expect(line('six')).not.toBeInViewport();
  // The user's own message brings the chat back to its end, even after scrolling up.
  await input.fill('here I am');
  await input.press('Enter');
  await expect(line('here I am')).toBeInViewport();
});

test('the room scrolls to the chat’s newest line, unless the user has scrolled up', async ({
  server,
  visitAs,
}) => {
  letIn(server);
  server.fill('lobby', ['ann'], 40);
  const chat = server.chat('lobby', { room: { live: true, mode: 'open', banned: [] } });
  const audience = newAudience(server.world, chat);
  // Joins ann and the guests and reports the whole list once for each id: fill(5) gives ann and
  // guest0 to guest4, so six ids and six calls. A later fill(9) names the same people again and
  // adds guest5 to guest8.
  const fill = (count: number) => {
    const names = Array.from({ length: count }, (_, i) => `guest${i}`);
    const ids = ['ann', ...names].map((name) => server.join('lobby', name).account);
    for (const _ of ids) audience.keep(ids);
  };
  fill(5);
  const bob = await visitAs('bob', '/room/lobby');
  const line = (text: string) =>
    bob.getByLabel(en['room.chatId'], { exact: true }).getByText(new RegExp(`: ${text}$`));
  // Asks for the whole line, as a line cut off at the edge would pass without the ratio.
  const isSeen = (text: string) => expect(line(text)).toBeInViewport({ ratio: 1 });
  const host = bob.getByText(en['room.instructorId'], { exact: true });
  await isSeen('40');
  await expect(host).toBeInViewport();

  fill(9); // the chat no longer fits below the people
  // The last guest must be on the page before the next message, so that the message meets the
  // longer layout.
  await expect(bob.getByText('Guest8')).toBeVisible();
  server.write('lobby', 'ann', 'one');
  await isSeen('one');

  // The wheel acts on what lies under the mouse, so the mouse is first moved over the page.
  await bob.mouse.move(195, 200);
  await bob.mouse.wheel(0, -1_000);
  await expect(host).toBeInViewport();
  server.write('lobby', 'ann', 'two');
  await expect(line('two')).toBeAttached();
  // Gives a late scroll the time to happen; otherwise the next check could pass too early.
  await bob.waitForTimeout(300);
  await expect(host).toBeInViewport();

  // Going to the field returns to the newest line, and from then on the room follows new messages
  // again, as 'three' shows.
  await bob.getByLabel(en['room.writeInChatId']).click();
  await isSeen('two');
  server.write('lobby', 'ann', 'three');
  await isSeen('three');
});

test('after a reload of the room a button turns the sound on', async ({ server, visitAs }) => {
  letIn(server);
  server.chat('lobby', { room: { live: true, mode: 'open', banned: [] } });
  const bob = await visitAs('bob', '/room/lobby');
  await expect(button(bob, hand)).toBeVisible();
  // An init script takes effect at the next load, hence the reload after it. The property set on
  // navigator itself hides the browser's own.
  await bob.addInitScript(() => {
    // A test's calls to the page count as presses.
    Object.defineProperty(navigator, 'userActivation', { value: { hasBeenActive: false } });
  });
  await bob.reload();
  await expect(button(bob, en['room.turnOnSound'])).toBeVisible();
  // Measured while the sound button is shown, to compare with the place after it has gone.
  const before = await speakers(bob, 0).boundingBox();
  await button(bob, en['room.turnOnSound']).click();
  await expect(button(bob, en['room.turnOnSound'])).toBeHidden();
  expect(await speakers(bob, 0).boundingBox()).toEqual(before); // nothing has moved
});

test('leaving a room in any way closes the microphone', async ({ server, visitAs }) => {
  letIn(server);
  const ann = await visitAs('ann', '/chat/lobby');
  // Each way ends in the chat, where the next round joins the room again. The removal stands last
  // because after it ann would have no membership to join with.
  const ways: [string, () => Promise<unknown>][] = [
    ['the button', () => button(ann, leave).click()],
    ['the way back', () => ann.goBack()],
    ['a lost connection', async () => server.disconnect()],
    ['being removed', async () => server.kick('lobby', 'ann')],
  ];
  await startRoom(ann);
  await ann.evaluate(() => {
    const { mediaDevices } = navigator;
    // Bound to its owner, since the browser's method throws when it is called on anything else.
    const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async () => {
      // Puts the real method back before failing, so exactly one call is refused and the next
      // press opens the microphone.
      mediaDevices.getUserMedia = getUserMedia; // the user allows it the next time
      throw new DOMException('', 'NotAllowedError');
    };
  });
  await button(ann, unmute).click();
  await expect(ann.getByText(en['room.allowMicrophone'])).toBeVisible();
  for (const [i, [way, go]] of ways.entries()) {
    // In the first round ann is still in the room she started, so joining is needed from the
    // second round on.
    if (i > 0) {
      await ann.getByRole('button', { name: en['chat.liveVoiceRoomId'] }).click();
      await button(ann, en['explore.joinExplore']).click();
    }
    await button(ann, unmute).click();
    await expect(button(ann, mute)).toBeVisible();
    // Without this, a microphone that never opened would pass the check for a closed one. `way`
    // names the failing round in the report.
    expect((await microphones(ann)).open, way).toBe(1);
    await go();
    await expect(ann, way).toHaveURL(/\/chat\/lobby/);
    // Compares `open` alone, because `ever` may grow from round to round.
    await expect.poll(() => microphones(ann), way).toMatchObject({ open: 0 });
    // Undoes the lost connection; it runs after the other ways too.
    server.reconnect();
  }
});

test('a user who can’t join a room is taken back', async ({ server, visitAs }) => {
  letIn(server);
  const bob = await visitAs('bob', '/room/lobby');
  // The chat has no live room yet. The second visit meets a live room whose server refuses him.
  await expect(bob).not.toHaveURL(/\/room\//);
  server.chat('lobby', { room: { live: true, mode: 'open', banned: [] } });
  server.refuse('POST /chats/:id/room/join', 403, 'forbidden');
  await bob.goto(`${server.url}/room/lobby`);
  await expect(bob).not.toHaveURL(/\/room\//);
});

test('lost answers don’t prevent joining a room or changing its rules', async ({
  server,
  visitAs,
}) => {
  letIn(server);
  server.chat('lobby', { room: { live: true, mode: 'raise_hand', banned: [] } });
  server.loseAnswer('POST /chats/:id/room/join');
  const ann = await visitAs('ann', '/room/lobby');
  await expect(speakers(ann, 1)).toBeVisible();
  server.loseRequest('POST /chats/:id/room/mode');
  await choose(ann, en['room.everyoneCanSpeakId']);
  // Asks the server for its mode, because the page could show the new choice although the request
  // was lost.
  await expect.poll(() => server.chat('lobby').room?.mode).toBe('open');
});

test('a link opens the room while the chats are still loading', async ({ server, visitAs }) => {
  letIn(server);
  server.chat('lobby', { room: { live: true, mode: 'open', banned: [] } });
  const chats = server.hold('GET /sync');
  const bob = await visitAs('bob', '/room/lobby');
  await chats.arrived;
  // A check that would refuse him comes after this call.
  await expect.poll(() => server.seen('GET /chats/:id').length).toBeGreaterThan(0);
  await bob.waitForTimeout(300);
  // Checked while the sync is still held: he is in the room and hasn't been sent away. The hand
  // appears after the release.
  await expect(button(bob, en['common.back'])).toBeVisible();
  chats.release();
  await expect(button(bob, hand)).toBeVisible();
});

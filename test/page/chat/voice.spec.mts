/*
 * Records voice notes from the browser's artificial microphone and follows them to the server, to
 * a refusal or to their removal. The recorder's label shows the elapsed time, and tests wait for
 * it where a note needs a certain length before it is sent or cancelled. Afterwards the server's
 * last message, the text field or the page's remaining audio addresses tell what has become of the
 * note.
 */
import { expect, stored, test } from '../app.mts';
import { button, en, field, toRead, watchForText, write } from '../conversation.mts';

// The fake device supplies sound without any hardware, and the fake prompt grants the microphone
// without a click.
test.use({
  user: 'bob',
  permissions: ['microphone'],
  launchOptions: {
    executablePath: process.env.CHROMIUM_PATH,
    args: ['--no-sandbox', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
});

test.beforeEach(({ server }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
});

const record = en['chat.voiceMessage'];
const send = en['privateRequests.sendMessage'];

test('a voice note is recorded, sent and played, and the typed text stays', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  await field(page).fill('half a thou');
  await button(page, en['chatErgonomics.sendMedia']).click();
  await page.getByRole('tab', { name: en['chatErgonomics.voice'] }).click();
  await button(page, record).click();
  // Accepts 0:02 to 0:09, so the note is long enough for the duration of at least 2 checked below.
  await expect(page.getByLabel(/^Recording, 0:0[2-9]/)).toBeVisible();
  await button(page, send).click();
  await expect(field(page)).toHaveValue('half a thou');
  await expect
    .poll(() => server.chat('lobby').messages)
    .toMatchObject([{ kind: 'voice', text: '', media: { waveform: { length: 40 } } }]);
  const { duration, waveform } = server.chat('lobby').messages[0]!.media as {
    duration: number;
    waveform: number[];
  };
  expect(duration).toBeGreaterThanOrEqual(2);
  // A silent recording would also have 40 values; a peak above 0.2 shows that sound was really
  // picked up.
  expect(Math.max(...waveform)).toBeGreaterThan(0.2);
  // Watching starts before playback, because 0:01 is shown only briefly and could be gone before a
  // later check looks.
  const isHeard = await watchForText(page.locator('body'), '0:01');
  await page.getByRole('button', { name: /^Play/ }).click();
  await isHeard();
});

test('a voice note that slow mode refuses stays in the recorder', async ({
  page,
  server,
  open,
}) => {
  await open('/chat/lobby');
  // This message starts the interval that slow mode counts from, so a voice note soon after it is
  // refused.
  await write(page, 'hello');
  await toRead(page);
  await button(page, record).click();
  const recorded = page.getByLabel(/^Recording, 0:0[1-9]/);
  await expect(recorded).toBeVisible();
  const slowDown = (slowMode: number) => {
    // The description carries the number of seconds, so once "3600 seconds between messages" is
    // stored, the page has the new setting as well.
    const about = `${slowMode} seconds between messages`;
    server.chat('lobby', { slowMode, about });
    server.join('lobby', 'bob', {}); // tells everybody that something has changed
    return stored(page, about);
  };
  await slowDown(3_600);
  await button(page, send).click();
  await expect(page.getByText(/^Slow mode is on/)).toBeVisible();
  // The refused note must still be in the recorder, because the second attempt below sends it
  // without recording again.
  await expect(recorded).toBeVisible();
  await slowDown(0);
  await button(page, send).click();
  await expect(field(page)).toBeVisible();
  await expect.poll(() => server.chat('lobby').messages.at(-1)).toMatchObject({ kind: 'voice' });
});

test('a cancelled or forbidden recording leaves nothing behind', async ({ page, open }) => {
  // Keeps a set of the addresses made for audio blobs: creating one adds it, revoking it takes it
  // out. What is left in the set is a recording that the page still holds in memory.
  await page.addInitScript(() => {
    const live = new Set<string>();
    Object.assign(window, { live });
    const make = URL.createObjectURL.bind(URL);
    const drop = URL.revokeObjectURL.bind(URL);
    URL.createObjectURL = (what) => {
      const url = make(what);
      if (what instanceof Blob && what.type.startsWith('audio')) live.add(url);
      return url;
    };
    URL.revokeObjectURL = (url) => {
      live.delete(url);
      drop(url);
    };
  });
  await open('/chat/lobby');
  await button(page, record).click();
  await expect(button(page, send)).toBeFocused(); // it records now
  await page.keyboard.press('Enter'); // not a tap, which would have to wait while the note grows
  await expect(page.getByText(en['VoiceRecorder.recordingIsTooShortVoicerecorder'])).toBeVisible();
  await expect(field(page)).toBeVisible();
  await toRead(page);
  await button(page, record).click();
  await expect(page.getByLabel(/^Recording, 0:0[1-9]/)).toBeVisible();
  await button(page, en['common.cancel']).click();
  await expect(field(page)).toBeVisible();
  // Covers both the note that was too short and the cancelled one. It is polled because the
  // release may come after the field is back.
  await expect.poll(() => page.evaluate('live.size')).toBe(0);

  // Replaced only now, so that the recordings above still get a microphone. NotAllowedError is the
  // name browsers use when access is denied.
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () =>
      Promise.reject(new DOMException('', 'NotAllowedError'));
  });
  await button(page, record).click();
  await expect(page.getByText(en['VoiceRecorder.allowMicrophoneAccessToRecord'])).toBeVisible();
  await expect(field(page)).toBeVisible();
});

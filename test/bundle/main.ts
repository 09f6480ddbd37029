/**
 * Opens the app's screens with the code that phones run, in an engine like theirs, and reports what
 * would fail there: functions that the engine lacks, errors in a screen, text outside <Text>,
 * windows that iOS doesn't show, sounds or photos that a phone takes away. `npm run phones`
 */
import { type LocalServer, startServer } from '../../server';
import { SCREENS } from '../screens.mts';
import '../temporary-folder';
import { Bundle, PhoneApp } from './app';
import { PLAYS } from './plays';

let faults = 0;
const tell = (place: string, fault: string) => {
  faults++;
  console.log(`\n${place}: ${fault}`);
};

async function visitAll(bundle: Bundle, server: LocalServer, user?: string) {
  const token = user && server.signIn(user, bundle.platform);
  const app = new PhoneApp(bundle, server.api, token);
  const visited = `${bundle.platform}, ${user ?? 'signed out'}`;
  const tellFaults = (place: string) =>
    app.takeFaults().forEach((fault) => tell(`${visited}, ${place}`, fault));
  await app.settle();
  tellFaults('start');
  for (const screen of user ? SCREENS[user as keyof typeof SCREENS] : ['/email']) {
    await app.visit(screen);
    tellFaults(screen);
  }
  await app.askTwice();
  tellFaults('a question after another');
  app.loadAll();
  tellFaults('all modules');
  app.stop();
}

/** Runs all plays one after another in the same app. */
async function playAll(bundle: Bundle, server: LocalServer) {
  const app = new PhoneApp(bundle, server.api, server.signIn('sam', bundle.platform));
  await app.settle();
  for (const [title, play] of Object.entries(PLAYS)) {
    const place = `${bundle.platform}, ${title}`;
    await play(app, server).catch((error: unknown) => tell(place, bundle.describe(error)));
    [...app.takeFaults(), ...app.sound.faults.splice(0)].forEach((fault) => tell(place, fault));
  }
  app.stop();
}

async function main() {
  const server = await startServer({ world: 'lively' });
  for (const platform of ['android', 'ios'] as const) {
    const bundle = new Bundle('node_modules/.cache/phones', platform);
    const stray = (error: unknown) => tell(platform, bundle.describe(error));
    process.on('uncaughtException', stray).on('unhandledRejection', stray);
    const users = [undefined, ...Object.keys(SCREENS)];
    await Promise.all(users.map((user) => visitAll(bundle, server, user)));
    await playAll(bundle, server);
    process.off('uncaughtException', stray).off('unhandledRejection', stray);
  }
  console.log(faults ? `\n${faults} faults` : 'Phones can run it.');
  process.exit(faults ? 1 : 0);
}

main().catch((error: Error) => {
  console.error(error);
  process.exit(1);
});

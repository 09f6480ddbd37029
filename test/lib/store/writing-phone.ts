/** A phone with the app's store. The app can be closed, and started again on its files. */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { LocalServer } from '../../../server';
import { eventually } from '../eventually';

process.env.KELVOR_TEST_DATABASES = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-'));

/** Loads the app with an empty memory, as a start does. */
function load(server: LocalServer) {
  jest.resetModules();
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  (require('react-native') as typeof import('react-native')).AppState.currentState = 'active';
  return {
    ...(require('@/lib/store') as typeof import('@/lib/store')),
    ...(require('@/lib/store/delivery/local-message') as typeof import('@/lib/store/delivery/local-message')),
    ...(require('@/lib/store/delivery/outbox-run') as typeof import('@/lib/store/delivery/outbox-run')),
    ...(require('@/lib/db') as typeof import('@/lib/db')),
    useToast: (require('@/lib/toast') as typeof import('@/lib/toast')).useToast,
    stopRealtime: (
      require('@/lib/store/live/realtime') as typeof import('@/lib/store/live/realtime')
    ).stopRealtime,
  };
}

export type App = ReturnType<typeof load>;

/** Signs in on an empty device, and opens a chat. */
export async function signIn(server: LocalServer, name: string, chatId: string): Promise<App> {
  const app = load(server);
  await app.finishDeviceLogin({ token: server.signIn(name), needs_profile: false });
  await eventually(() => expect(app.useStore.getState().chats).toHaveProperty(chatId));
  await app.openChat(chatId);
  const { hub } = server.world;
  await eventually(() => expect(hub.isOpen(server.user(name).id, chatId)).toBe(true));
  await app.sync(true); // else a late sync would send what a test wants to see waiting
  return app;
}

/** Closes the app and opens it again. */
export async function restart(app: App, server: LocalServer): Promise<App> {
  app.stopRealtime();
  app.useStore.setState({ openChatId: null }); // so that late answers write nothing more
  // Else its timer would write into the next start's database.
  await app.flushWrites().catch(() => undefined);
  const next = load(server);
  await next.prepareStorage();
  await next.bootstrap();
  return next;
}

/** Lets everything arrive that is on its way, where a test expects that nothing happens. */
export const quiet = () => wait(60);

const folder = (name: string) => path.join(process.env.KELVOR_TEST_FILES!, name);

/** A file as the device's pickers hand it over: a copy that the system may delete. */
export function picked(name: string, content: string): string {
  const file = path.join(folder('cache'), name);
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(file, content);
  return pathToFileURL(file).href;
}

/** Deletes cached files, as the system does when it needs room. */
export const emptyCache = () => {
  for (const name of fs.readdirSync(folder('cache'))) {
    fs.rmSync(path.join(folder('cache'), name), { recursive: true });
  }
};

/** The device's files of unsent messages. */
export const keptFiles = () =>
  ['outgoing-video-v1', 'outgoing-file-v1'].flatMap((name) => {
    const kept = path.join(folder('documents'), name);
    return fs.existsSync(kept) ? fs.readdirSync(kept) : [];
  });

export const contentOf = (uri: string | undefined) => fs.readFileSync(fileURLToPath(uri!), 'utf8');

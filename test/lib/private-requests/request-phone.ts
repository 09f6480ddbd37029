/** A member's phone with only the private requests, on a real server but without its sockets. */

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { ChatRecord } from '@/lib/records';
import type { LocalServer } from '../../../server';

type Requests = typeof import('@/lib/private-requests');

const newFolder = () => fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-requests-'));

export class RequestPhone {
  requests!: Requests;
  readonly newSupportChats: string[] = [];
  private api!: typeof import('@/lib/api');
  private folder = newFolder();

  private constructor(
    private readonly server: LocalServer,
    private readonly name: string,
    private readonly token: string,
  ) {}

  static async start(server: LocalServer, name: string): Promise<RequestPhone> {
    const phone = new RequestPhone(server, name, server.signIn(name));
    await phone.open();
    return phone;
  }

  private async open(): Promise<void> {
    process.env.KELVOR_TEST_DATABASES = this.folder;
    jest.isolateModules(() => {
      require('@/lib/brand').BRAND.api = this.server.api;
      this.api = require('@/lib/api');
      this.requests = require('@/lib/private-requests');
    });
    await this.signIn(this.name, this.token);
  }

  async signIn(name: string, token = this.server.signIn(name)): Promise<void> {
    await this.api.setToken(token);
    this.requests.startPrivateRequestSession(this.server.user(name).id, ({ id }) =>
      this.newSupportChats.push(id),
    );
  }

  signOut(): Promise<void> {
    this.requests.stopPrivateRequestSession();
    return this.api.setToken(null);
  }

  /** Kills the app and starts it on what the disk held at that moment. */
  async restart(): Promise<void> {
    const left = newFolder();
    fs.cpSync(this.folder, left, { recursive: true });
    await this.signOut();
    this.folder = left;
    await this.open();
  }

  /** Does what the store does after a sync. Without `verified` the chats are remembered ones. */
  async sync(verified = true): Promise<ChatRecord[]> {
    const { chats } = (await this.api.api('GET', '/sync')) as { chats: ChatRecord[] };
    this.handOver(chats, verified);
    return chats;
  }

  handOver(chats: ChatRecord[], verified: boolean): void {
    const byId = Object.fromEntries(chats.map((chat) => [chat.id, chat]));
    this.requests.setPrivateRequestAccess(byId, verified);
  }

  get store() {
    return this.requests.useOwnPrivateRequestsStore.getState();
  }

  /** The queue as its screen shows it. */
  get queue() {
    return this.store.queue.map(({ text, status, errorCode }) => [text, errorCode ?? status]);
  }
}

let groups = 0;
/** A group that takes requests, with a member and their phone. */
export async function aMember(server: LocalServer) {
  groups += 1;
  const [group, name] = [`group${groups}`, `bob${groups}`];
  server.chat(group, { privateChat: true });
  server.join(group, 'ann', { role: 'owner' });
  server.join(group, name);
  const phone = await RequestPhone.start(server, name);
  const arrived = () =>
    [...server.world.requests.values()]
      .filter(({ chat }) => chat === group)
      .map(({ messages }) => messages.map(({ text }) => text));
  return { group, name, phone, arrived };
}

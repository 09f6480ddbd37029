/*
 * Takes in files, whole or in parts, keeps them in world.files and sends them out again. An upload
 * in parts waits in a map of its world; its parts may come in any order, and completing it joins
 * them into one file through storeFile. Keys carry meaning: the prefix of a file's name marks it
 * as private, and sendMedia reads that prefix back, together with the chat, to decide who gets the
 * bytes and how long they may be cached.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { ChatVideoUploadRecord } from '../../src/lib/records';
import { entered, isPrivateStaff, isTeam } from '../access';
import { flag, maybe, one, text, whole } from '../checks';
import { mistake, refuse, route } from '../router';
import { type Chat, inWorld, type StoredFile, type World } from '../world';

/**
 * Shared by uploadRecord, which tells it to the app, and the routes that check and count parts.
 * All three must use the same value, or the part numbers no longer fit the offsets.
 */
const PART_SIZE = 5 * 1024 * 1024;
const ENDINGS: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/heic': 'heic',
  'video/mp4': 'mp4',
  'video/quicktime': 'mov',
  'video/webm': 'webm',
  'audio/mp4': 'm4a',
  'audio/webm': 'weba',
  'audio/wav': 'wav',
  'application/pdf': 'pdf',
};
/**
 * Drops parameters and case, so "Audio/WebM; codecs=opus" becomes "audio/webm" and finds its
 * ending. A missing header gives an empty string.
 */
const bareType = (type: string | undefined) => (type ?? '').split(';')[0]!.trim().toLowerCase();

/**
 * Files of a chat get a key of three segments, "c/{chat}/{name}". isProtected and mayRead take the
 * third one and look for "p_" at its start, so a change of this layout must be made there too.
 */
export function storeFile(
  world: World,
  file: Omit<StoredFile, 'key' | 'at'> & { secret?: boolean; folder?: string },
): StoredFile {
  const { secret, folder, ...rest } = file;
  const ending = ENDINGS[bareType(file.type)] ?? 'bin';
  const name = `${secret ? 'p_' : ''}${world.newId('f')}.${ending}`;
  const key = `${folder ?? `c/${file.chat}`}/${name}`;
  const stored = { ...rest, key, at: world.now() };
  world.files.set(key, stored);
  return stored;
}

/**
 * Bytes may be given as a function. The first read runs it and puts the result in its place, so
 * the work is done once per file.
 */
const bytesOf = (file: StoredFile): Buffer => {
  if (typeof file.bytes === 'function') file.bytes = file.bytes();
  return file.bytes;
};

interface Upload {
  id: string;
  chat: string;
  size: number;
  type: string;
  private: boolean;
  name?: string;
  owner: string;
  /**
   * By part number, counted from 1. A part that is sent again replaces the earlier one.
   */
  parts: Map<number, Buffer>;
  /**
   * Undefined until the upload is complete; then the key of the joined file. The other functions
   * tell the two states apart by this field.
   */
  key?: string;
}
const uploadsOf = inWorld(() => new Map<string, Upload>());

/** The ids of large videos whose upload isn't complete. */
export const unfinishedUploads = (world: World): string[] =>
  [...uploadsOf(world).values()].filter(({ key }) => key === undefined).map(({ id }) => id);

/** Refuses a file before its upload if the member may not send it. */
function mayAttach(world: World, chatId: string, me: string) {
  const { chat, member } = entered(world, chatId, me);
  if (!isTeam(member) && !chat.support && !chat.memberPerms.media)
    refuse(403, 'members_cannot_media');
}

function uploadRecord(world: World, upload: Upload): ChatVideoUploadRecord {
  const { key, size } = upload;
  const video_state = world.options.videoMs > 0 ? 'processing' : 'ready';
  if (key !== undefined) return { state: 'complete', key, size, video_state };
  return {
    state: 'uploading',
    uploaded_parts: [...upload.parts.keys()].sort((a, b) => a - b),
    part_size: PART_SIZE,
    parts: Math.ceil(upload.size / PART_SIZE),
  };
}

/**
 * Someone else's upload gets the same answer as an unknown id, so the answer doesn't tell that the
 * id exists.
 */
const ownUpload = (world: World, id: string, me: string): Upload => {
  const upload = uploadsOf(world).get(id);
  return upload?.owner === me ? upload : refuse(404, 'upload_not_found');
};

export const mediaRoutes = [
  route(
    'POST',
    '/media',
    {
      raw: true,
      query: {
        kind: one('image', 'video', 'voice', 'file', 'avatar', 'emoji'),
        chat: maybe(text(1, 64)),
        private: maybe(one('1')),
        upload_id: maybe(text(1, 100, /^[\w-]+:(body|thumb)$/)),
        name: maybe(text(1, 300)),
        thumb: maybe(one('1')),
        parent: maybe(text(1, 200)),
        target: maybe(text(1, 64)),
      },
    },
    ({ world, me, query, bytes, request }) => {
      const type = bareType(request.headers['content-type']);
      if (bytes.length === 0) mistake('an empty file');
      if (bytes.length > 100 * 1024 * 1024) refuse(413, 'too_large');
      const image = ['image', 'avatar', 'emoji'].includes(query.kind);
      // Images, avatars and emoji need an image type, while videos and voice messages must not
      // have one. The kind "file" takes both, so a photo can be sent as a file.
      if (image !== type.startsWith('image/') && query.kind !== 'file') refuse(400, 'bad_type');
      if (query.kind === 'emoji') {
        // The id is cut to 38 characters before the last letter is added, so that letter survives
        // the cut. It tells a PNG ("p") from the other image types ("w").
        const id = world.newId('em_').slice(0, 38) + (type === 'image/png' ? 'p' : 'w');
        const key = `e/${id}.${ENDINGS[type] ?? 'png'}`;
        world.files.set(key, { key, type, bytes, chat: null, owner: me, at: world.now() });
        return { id, url: world.picture(key)! };
      }
      if (query.kind === 'avatar') {
        if (query.target === undefined) mistake('query: an avatar needs a "target"');
        const avatar = storeFile(world, { type, bytes, chat: null, owner: me, folder: 'avatars' });
        return { key: avatar.key, size: bytes.length };
      }
      if (query.chat === undefined || query.upload_id === undefined)
        return mistake('query: a message file needs "chat" and "upload_id"');
      if (query.thumb && !world.files.has(query.parent ?? ''))
        mistake('query: a thumbnail needs the "parent" file');
      mayAttach(world, query.chat, me);
      // An app that lost the answer sends the file again with the same "upload_id". It then gets
      // the key and size of the first copy, and nothing is stored twice.
      const before = [...world.files.values()].find(
        (file) => file.uploadId === query.upload_id && file.owner === me,
      );
      const file =
        before ??
        storeFile(world, {
          type,
          bytes,
          chat: query.chat,
          name: query.name,
          uploadId: query.upload_id,
          owner: me,
          secret: query.private !== undefined,
        });
      return { key: file.key, size: bytesOf(file).length };
    },
  ),

  route(
    'POST',
    '/media/uploads',
    {
      body: {
        id: text(35, 35, /^cv_[0-9a-f]{32}$/),
        chat: text(1, 64),
        size: whole(1),
        type: one('video/mp4', 'video/quicktime', 'video/webm'),
        name: maybe(text(1, 300)),
        private: flag,
      },
    },
    ({ world, me, body }) => {
      mayAttach(world, body.chat, me);
      const known = uploadsOf(world).get(body.id);
      // Starting again with a known id resumes: the record lists the parts that have already
      // arrived. The size and type of the new call are ignored, and an id that belongs to another
      // account is refused.
      if (known) return uploadRecord(world, ownUpload(world, body.id, me));
      if (body.size > world.pricing.chat_video_max_gb * 1024 ** 3)
        refuse(413, 'chat_video_too_large');
      const upload: Upload = { ...body, owner: me, parts: new Map() };
      uploadsOf(world).set(body.id, upload);
      return uploadRecord(world, upload);
    },
  ),

  route('PUT', '/media/uploads/:id/parts/:n', { raw: true }, ({ world, me, at, bytes }) => {
    const upload = ownUpload(world, at.id, me);
    if (upload.key !== undefined) refuse(409, 'not_uploading');
    const n = Number(at.n);
    const from = (n - 1) * PART_SIZE;
    // A video of 12 MiB has parts 1 and 2 of 5 MiB and part 3 of 2 MiB. Part 4 would start at 15
    // MiB, beyond the end, and is refused. So are 0, 1.5 and text that isn't a number.
    if (!Number.isSafeInteger(n) || n < 1 || from >= upload.size) refuse(400, 'bad_part');
    if (bytes.length !== Math.min(PART_SIZE, upload.size - from)) refuse(400, 'bad_part_size');
    upload.parts.set(n, bytes);
  }),

  route('POST', '/media/uploads/:id/complete', {}, ({ world, me, at }) => {
    const upload = ownUpload(world, at.id, me);
    if (upload.key === undefined) {
      const parts = Math.ceil(upload.size / PART_SIZE);
      // Counting is enough to know that no part is missing: the PUT route stores whole numbers
      // from 1 to this count, and the map holds each number once.
      if (upload.parts.size < parts) refuse(400, 'bad_part');
      const bytes = Buffer.concat(
        Array.from({ length: parts }, (_, i) => upload.parts.get(i + 1)!),
      );
      const { chat, type, name, private: secret } = upload;
      upload.key = storeFile(world, { type, bytes, chat, name, owner: me, secret }).key;
      // The joined file has its own copy of the bytes, so the parts can go. A repeated call skips
      // this block and returns the same record.
      upload.parts.clear();
    }
    return uploadRecord(world, upload);
  }),

  route('DELETE', '/media/uploads/:id', {}, ({ world, me, at }) => {
    // An unknown id or someone else's is passed over without an error, so a repeated call
    // succeeds. A file that was already completed stays in world.files.
    if (uploadsOf(world).get(at.id)?.owner === me) uploadsOf(world).delete(at.id);
  }),
];

const isUpdatesChannel = (world: World, id: string) =>
  [...world.chats.values()].some((chat) => chat.updatesChannel === id);

/**
 * Whether a file is only for people who may see its message: in support chats, derived channels and
 * private messages.
 */
function isProtected(world: World, chat: Chat, key: string): boolean {
  return (
    chat.support !== null ||
    chat.parent !== null ||
    isUpdatesChannel(world, chat.id) ||
    key.split('/')[2]!.startsWith('p_')
  );
}

/**
 * Membership comes first: even the owner of a file can't read it after leaving. A private file is
 * then open to its owner, to the private staff and to the member whose thread has it as media or
 * as thumbnail.
 */
function mayRead(world: World, chat: Chat, file: StoredFile, me: string): boolean {
  const member = chat.members.get(me);
  if (!member) return false;
  if (!file.key.split('/')[2]!.startsWith('p_')) return true;
  if (file.owner === me || isPrivateStaff(chat, member)) return true;
  return chat.privateMessages.some(
    ({ thread, media }) => thread === me && (media?.key === file.key || media?.tkey === file.key),
  );
}

/** Answers GET /m/{key}, also for byte ranges. */
export function sendMedia(
  world: World,
  key: string,
  me: string | null,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const file = world.files.get(key) ?? refuse(404, 'file_not_found');
  const chat = file.chat === null ? undefined : world.chats.get(file.chat);
  // A file without a chat, such as an avatar, isn't protected and needs no account.
  const secret = chat !== undefined && isProtected(world, chat, key);
  if (secret && me === null) refuse(401, 'unauthorized');
  if (secret && !mayRead(world, chat, file, me!)) refuse(403, 'not_member');
  const bytes = bytesOf(file);
  response.setHeader('content-type', file.type);
  // Anybody can send an HTML page as a file. When opened, it must not run as a page of the app.
  response.setHeader('content-security-policy', 'sandbox');
  response.setHeader('x-content-type-options', 'nosniff');
  response.setHeader('accept-ranges', 'bytes');
  // A protected file must not stay in a cache, where it would outlive the reader's membership.
  // Others may be kept for 365 days.
  response.setHeader('cache-control', secret ? 'private, no-store' : 'public, max-age=31536000');
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  let part = bytes;
  if (range && (range[1] !== '' || range[2] !== '')) {
    // Of 1000 bytes, "bytes=-200" gives 800 to 999 and "bytes=200-" gives 200 to 999. A header in
    // another form, such as a list of ranges, is ignored and the whole file is sent.
    const from = range[1] === '' ? Math.max(0, bytes.length - Number(range[2])) : Number(range[1]);
    const to = range[1] === '' || range[2] === '' ? bytes.length - 1 : Number(range[2]);
    if (from >= bytes.length || from > to) {
      response.writeHead(416, { 'content-range': `bytes */${bytes.length}` }).end();
      return;
    }
    // An end beyond the file is cut off here. The header below therefore counts from the length of
    // the part: "bytes=0-5000" of 1000 bytes is answered with "0-999/1000".
    part = bytes.subarray(from, to + 1);
    response.statusCode = 206;
    response.setHeader('content-range', `bytes ${from}-${from + part.length - 1}/${bytes.length}`);
  }
  response.setHeader('content-length', part.length);
  response.end(request.method === 'HEAD' ? undefined : part);
}

/** Whether a message's content may leave the app. */

import { isDesktop } from '@/platform/desktop';
import { isProtectedMedia } from '../media';
import { isPrivateMessage } from '../private-messages';
import type { MessageKind, MessageRecord } from '../records';

const PICTURES: readonly MessageKind[] = ['image', 'video'];
const FILES: readonly MessageKind[] = [...PICTURES, 'voice', 'file'];
/** Hosted elsewhere, so only their URL can be shared. */
const ADDRESSES: readonly MessageKind[] = ['gif', 'sticker'];
const FORWARDED: readonly MessageKind[] = ['text', ...FILES, ...ADDRESSES];

/** Such messages never leave the app, whatever the user's role or the chat's settings. */
export const isRestricted = (message: MessageRecord): boolean =>
  isPrivateMessage(message) || isProtectedMedia(message.media?.key ?? '');

const isFree = (message: MessageRecord, locked: boolean) =>
  !locked && !message.hidden && !isRestricted(message);

/** Whether the server still has the message's file. */
export const hasFile = ({ kind, media }: MessageRecord, kinds = FILES): boolean =>
  kinds.includes(kind) && !!media?.key && !media.expired;

export const isAddress = ({ kind }: MessageRecord): boolean => ADDRESSES.includes(kind);

/** `locked` says that the chat's content is locked for this user. */
export const canSave = (message: MessageRecord, locked = false): boolean =>
  !isDesktop && isFree(message, locked) && hasFile(message, PICTURES);

export const canShare = (message: MessageRecord, locked = false): boolean =>
  isFree(message, locked) &&
  (!!message.text || hasFile(message) || (isAddress(message) && !!message.media?.url));

export const canForward = (message: MessageRecord, locked = false): boolean =>
  isFree(message, locked) &&
  typeof message.seq === 'number' &&
  FORWARDED.includes(message.kind) &&
  !message.media?.expired;

import type { Href } from 'expo-router';

/** The screens that belong to a chat, by the beginning of their address. */
export const screenOf = (name: 'chat/info' | 'chat/files' | 'course' | 'room', id: string): Href =>
  `/${name}/${encodeURIComponent(id)}` as Href;

/** The header doesn't offer what has no screen yet. */
export const exists: Readonly<Record<'info' | 'files' | 'course' | 'room', boolean>> = {
  info: false,
  files: false,
  course: false,
  room: false,
};

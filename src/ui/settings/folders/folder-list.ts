import type { FolderRecord } from '@/lib/prefs';
import type { ChatRecord } from '@/lib/records';

export const MOST_FOLDERS = 10;
export const LONGEST_NAME = 20;

export const newFolder = (now: number): FolderRecord => ({
  id: `f${now.toString(36)}`,
  name: '',
  chats: [],
});

/** The chats that a folder can have, the latest first. */
export const chatsToPick = (chats: readonly ChatRecord[]): ChatRecord[] =>
  chats.filter(({ kind }) => kind !== 'dm').sort((a, b) => (b.last_at || 0) - (a.last_at || 0));

/** Replaces the folder in its place, or appends a new one. */
export function withFolder(folders: readonly FolderRecord[], draft: FolderRecord): FolderRecord[] {
  const folder = { ...draft, name: draft.name.trim().slice(0, LONGEST_NAME) };
  return folders.some(({ id }) => id === folder.id)
    ? folders.map((one) => (one.id === folder.id ? folder : one))
    : [...folders, folder];
}

/** Moves a folder up (-1) or down (1). At either end it stays. */
export function moved(folders: readonly FolderRecord[], id: string, by: -1 | 1): FolderRecord[] {
  const order = [...folders];
  const from = order.findIndex((folder) => folder.id === id);
  const other = order[from + by];
  if (from < 0 || !other) return order;
  order[from + by] = order[from]!;
  order[from] = other;
  return order;
}

import type { Href } from 'expo-router';
import { t, type TextKey } from '@/i18n';
import { router } from '@/lib/navigation';
import { type IconName, toast } from '../kit';

/**
 * Everything that the app leads to and that has no screen yet. Whoever builds one deletes its line. Those with an
 * icon and a title can be reached already: a page there says that there is nothing so far.
 */
const MISSING = {} satisfies Record<string, readonly [icon: IconName, title: TextKey] | null>;

const missing: Readonly<Record<string, readonly [icon: IconName, title: TextKey] | null>> = MISSING;

export const missingScreen = (name: string) => missing[name] ?? null;

/** Rows and buttons that would lead to a screen that isn't there aren't offered. */
export const hasScreen = (name: string): boolean => !(name in missing);

/** The screen with this path that belongs to a chat, a person or a lesson. */
export const screenOf = (name: string, id: string, params: Record<string, string> = {}): Href => {
  const query = new URLSearchParams(params).toString();
  return `/${name}/${encodeURIComponent(id)}${query && `?${query}`}` as Href;
};

/** Goes there, or says that it can't be had yet. */
export function openScreen(name: string, id: string, params?: Record<string, string>): void {
  if (hasScreen(name)) router.push(screenOf(name, id, params));
  else toast(t('api.feature_disabled'));
}

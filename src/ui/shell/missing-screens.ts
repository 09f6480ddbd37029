import type { Href } from 'expo-router';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { toast } from '../kit';

/** What the app leads to and has no screen for. Rows and buttons that would lead there aren't offered. */
const MISSING: ReadonlySet<string> = new Set();

export const hasScreen = (name: string): boolean => !MISSING.has(name);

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

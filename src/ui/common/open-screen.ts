import type { Href } from 'expo-router';
import { router } from '@/lib/navigation';

/** The screen with this path that belongs to a chat, a person or a lesson. */
export const screenOf = (name: string, id: string, params: Record<string, string> = {}): Href => {
  const query = new URLSearchParams(params).toString();
  return `/${name}/${encodeURIComponent(id)}${query && `?${query}`}` as Href;
};

export const openScreen = (name: string, id: string, params?: Record<string, string>): void =>
  router.push(screenOf(name, id, params));

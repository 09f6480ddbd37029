/*
 * Pushes the route built by `screenOf`, keeping the current screen below it.
 */
import { router } from '@/lib/navigation';
import { type OwnedScreen, screenOf } from '@/lib/screens';

export const openScreen = (name: OwnedScreen, id: string, params?: Record<string, string>): void =>
  router.push(screenOf(name, id, params));

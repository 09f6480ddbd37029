import { useEffect } from 'react';
import { titlePage } from '@/platform/page';
import { useScreenFocus } from './use-screen-focus';

/** Names the screen around the caller in the browser's tab or the window's frame. */
export function usePageTitle(title: string | undefined): void {
  const isInFront = useScreenFocus();
  useEffect(() => (isInFront && title ? titlePage(title) : undefined), [isInFront, title]);
}

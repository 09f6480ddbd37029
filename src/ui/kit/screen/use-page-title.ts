import { useEffect } from 'react';
import { titlePage } from '@/platform/page';
import { useScreenFocus } from './use-screen-focus';

/** Titles the browser's tab or the window while the caller's screen is in front. */
export function usePageTitle(title: string | undefined): void {
  const isInFront = useScreenFocus();
  useEffect(() => (isInFront && title ? titlePage(title) : undefined), [isInFront, title]);
}

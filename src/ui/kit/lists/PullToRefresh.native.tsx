import type { ReactNode } from 'react';
import type { PullToRefreshProps } from './PullToRefresh';

/** Phones' lists have it built in. */
export const PullToRefresh = ({ children }: PullToRefreshProps): ReactNode => children;

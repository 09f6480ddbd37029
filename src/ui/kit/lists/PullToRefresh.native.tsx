import type { ReactNode } from 'react';
import type { PullToRefreshProps } from './PullToRefresh';

/** A phone's lists do it themselves. */
export const PullToRefresh = ({ children }: PullToRefreshProps): ReactNode => children;

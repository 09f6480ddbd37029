import { t } from '@/i18n';
import type { IconName } from '../kit';

export interface Tab {
  name: 'chats' | 'explore' | 'settings' | 'profile';
  title: string;
  icon: IconName;
}

export const tabs: readonly Tab[] = [
  { name: 'chats', title: t('tabs.communitiesLabel'), icon: 'chats' },
  { name: 'explore', title: t('_layout.exploreLayout'), icon: 'compass' },
  { name: 'settings', title: t('_layout.settingsLayout'), icon: 'settings' },
  { name: 'profile', title: t('tabs.profileLabel'), icon: 'user' },
];

/** Between the pill's edge and its row of tabs. */
export const PILL_MARGIN = 4;
const HIGHLIGHT_GAP = 4;

interface Bar {
  windowWidth: number;
  scale: number;
  /** 0 until it is measured. */
  pillWidth: number;
  /** Of the pill. */
  border: number;
  /** The index of the focused tab; -1 for other screens. */
  focused: number;
}

/** The tabs' shares of the bar, and the highlight's position, or null if unknown. */
export function tabSizes({ windowWidth, scale, pillWidth, border, focused }: Bar) {
  // The longest title comes first, and needs more room with large text.
  const extra = windowWidth < 393 && scale >= 1.38 ? 0.2 : 0;
  const room = pillWidth - 2 * PILL_MARGIN - 2 * border;
  const slot = Math.max(0, room) / (tabs.length + extra);
  const width = (focused === 0 ? 1 + extra : 1) * slot;
  const offset = focused === 0 ? 0 : (focused + extra) * slot;
  const isPlaced = focused >= 0 && width > HIGHLIGHT_GAP;
  return {
    firstWeight: 1 + extra,
    highlight: isPlaced ? { offset, width: width - HIGHLIGHT_GAP } : null,
  };
}

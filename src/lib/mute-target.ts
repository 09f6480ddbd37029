import { create } from 'zustand';

/** The chats that the mute sheet is open for. */
export interface MuteTargetRecord {
  ids: string[];
  /** Names the group of chats when there are several. */
  title?: string;
  bulk?: boolean;
}

export const useMuteTarget = create<{ target: MuteTargetRecord | null }>()(() => ({
  target: null,
}));

export const openChatMute = (chatId: string): void =>
  useMuteTarget.setState({ target: { ids: [chatId] } });

export function openBulkMute(ids: string[], title: string): void {
  if (ids.length > 0) useMuteTarget.setState({ target: { ids, title, bulk: true } });
}

export const closeMuteOptions = (): void => useMuteTarget.setState({ target: null });

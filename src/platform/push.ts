/** The page receives no push notifications: the desktop shell raises notices of its own. */
export interface NoticeChannel {
  id: string;
  name: string;
  urgent: boolean;
  /** Pauses and vibrations in turn, in ms. */
  vibration: number[];
  /** The content may be read on a locked screen. */
  isPublic: boolean;
}

export interface Notice {
  id: string;
  data: unknown;
}

/** A tapped notice. */
export interface NoticeTap extends Notice {
  action: string;
}

export const setChannel = async (_channel: NoticeChannel): Promise<void> => undefined;
export const mayNotify = async (): Promise<boolean> => false;
export const pushToken = async (): Promise<string> => {
  throw new Error('no_push');
};
export const onPushToken =
  (_listener: (token: string) => void): (() => void) =>
  () =>
    undefined;
export const showNothingInForeground = (): void => undefined;
export const shownNotices = async (): Promise<Notice[]> => [];
export const dismissNotice = async (_id: string): Promise<void> => undefined;
export const dismissAllNotices = async (): Promise<void> => undefined;
export const lastTap = (): NoticeTap | null => null;
export const forgetLastTap = (): void => undefined;
export const onTap =
  (_listener: (tap: NoticeTap) => void): (() => void) =>
  () =>
    undefined;

import { t } from '@/i18n';
import { copyText } from '@/platform/clipboard';
import { shareText } from '@/platform/share-sheet';
import { errText } from '../error-texts';
import { toast } from '../toast';

/** Copies a text to the clipboard and shows a notice. */
export async function copyOut(text: string, notice = t('chat.copiedId')): Promise<void> {
  try {
    await copyText(text);
    toast(notice);
  } catch (error) {
    toast(errText(error), 'err');
  }
}

export const copyLink = (url: string): Promise<void> =>
  copyOut(url, t('chat.invites.linkCopiedId'));

/** Opens the system's share sheet; if there is none, copies the link. */
export async function shareLink(url: string): Promise<void> {
  // Closing the sheet isn't an error.
  const went = await shareText(url).catch(() => undefined);
  if (went === 'clipboard') toast(t('chat.invites.linkCopiedId'));
}

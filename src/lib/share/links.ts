import { t } from '@/i18n';
import { copyText } from '@/platform/clipboard';
import { shareText } from '@/platform/share-sheet';
import { errText } from '../error-texts';
import { toast } from '../toast';

/** Puts a text on the clipboard, and says so. */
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

/** Opens the system's share sheet; where there is none, the link is copied. */
export async function shareLink(url: string): Promise<void> {
  // Whoever closes the sheet has changed their mind: no fault.
  const went = await shareText(url).catch(() => undefined);
  if (went === 'clipboard') toast(t('chat.invites.linkCopiedId'));
}

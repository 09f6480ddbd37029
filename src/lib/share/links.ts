import { t } from '@/i18n';
import { copyText } from '@/platform/clipboard';
import { shareText } from '@/platform/share-sheet';
import { errText } from '../error-texts';
import { toast } from '../toast';

export async function copyLink(url: string): Promise<void> {
  try {
    await copyText(url);
    toast(t('chat.invites.linkCopiedId'));
  } catch (error) {
    toast(errText(error), 'err');
  }
}

/** Opens the system's share sheet; where there is none, the link is copied. */
export async function shareLink(url: string): Promise<void> {
  // Whoever closes the sheet has changed their mind: no fault.
  const went = await shareText(url).catch(() => undefined);
  if (went === 'clipboard') toast(t('chat.invites.linkCopiedId'));
}

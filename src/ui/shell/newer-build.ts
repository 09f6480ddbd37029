/** Offers to reload the page if a press needs code that the server had only with an older build. */
import { t } from '@/i18n';
import { renewPage } from '@/lib/missing-code';
import { followMissing } from '@/platform/needed-code';
import { askFirst } from '../kit';

let isAsking = false;

async function offer(): Promise<void> {
  if (isAsking) return;
  isAsking = true;
  const reopen = { text: t('ota.reopen'), onPress: renewPage };
  await askFirst(t('ota.ready'), t('ota.readyBody'), reopen, t('ota.later'));
  isAsking = false;
}

followMissing(() => void offer());

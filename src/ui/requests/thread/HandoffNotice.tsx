import { t } from '@/i18n';
import { BottomNotice } from './BottomNotice';
import type { ServerHandoff } from './use-server-handoff';

/** Shown below an accepted request until its chat is loaded. */
export const HandoffNotice = ({ loadFailed, retry }: ServerHandoff) =>
  loadFailed ? (
    <BottomNotice label={t('privateRequests.openingError')} onRetry={retry} />
  ) : (
    <BottomNotice label={t('privateRequests.opening')} loading />
  );

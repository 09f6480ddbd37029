import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';

/** What writing to a group's team is called. */
export const privateContactLabel = (group: ChatRecord | null | undefined): string =>
  t(
    group?.private_to === 'coaches'
      ? 'privateRequests.contactCoach'
      : 'privateRequests.contactTeam',
  );

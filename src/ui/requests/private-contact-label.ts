import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';

/** The label for writing to a group's team. */
export const privateContactLabel = (group: ChatRecord | null | undefined): string =>
  t(
    group?.private_to === 'coaches'
      ? 'privateRequests.contactCoach'
      : 'privateRequests.contactTeam',
  );

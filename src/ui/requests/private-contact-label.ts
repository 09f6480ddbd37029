/*
 * Any value other than 'coaches', a missing group included, gets the team's label.
 */
import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';

export const privateContactLabel = (group: ChatRecord | null | undefined): string =>
  t(
    group?.private_to === 'coaches'
      ? 'privateRequests.contactCoach'
      : 'privateRequests.contactTeam',
  );

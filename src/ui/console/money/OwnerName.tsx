import { localizeDisplayName } from '@/i18n/server';
import { handleLabel } from '@/i18n/text';
import type { StaffOwnerRecord } from '@/lib/records';
import { Facts } from '../../kit';

/** What an owner goes by in a sentence. */
export const ownerName = (owner: StaffOwnerRecord): string =>
  owner.name ? localizeDisplayName(owner.name) : (handleLabel(owner.username) ?? owner.email ?? '');

interface OwnerNameProps {
  /** Comes first. */
  lead?: string | null;
  owner: StaffOwnerRecord;
}

export const OwnerName = ({ lead, owner }: OwnerNameProps) => (
  <Facts
    size={14}
    dim={2}
    of={[lead, owner.name && localizeDisplayName(owner.name), handleLabel(owner.username)]}
  />
);

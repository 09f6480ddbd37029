import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import type { StaffOwnerRecord } from '@/lib/records';
import { Facts } from '../../kit';

const handleOf = ({ username }: StaffOwnerRecord) =>
  username ? isolateLtr(`@${username}`) : undefined;

/** What an owner goes by in a sentence. */
export const ownerName = (owner: StaffOwnerRecord): string =>
  owner.name ? localizeDisplayName(owner.name) : (handleOf(owner) ?? owner.email ?? '');

interface OwnerNameProps {
  /** Comes first. */
  lead?: string | null;
  owner: StaffOwnerRecord;
}

export const OwnerName = ({ lead, owner }: OwnerNameProps) => (
  <Facts
    size={14}
    dim={2}
    of={[lead, owner.name && localizeDisplayName(owner.name), handleOf(owner)]}
  />
);

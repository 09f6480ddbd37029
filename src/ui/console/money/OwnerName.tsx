/*
 * Gives an owner's name in two forms: plain text that falls back from name to handle to email, and
 * a line of facts that shows name and handle together, without the email.
 */
import { localizeDisplayName } from '@/i18n/server';
import { handleLabel } from '@/i18n/text';
import type { StaffOwnerRecord } from '@/lib/records';
import { Facts } from '../../kit';

/** An owner's name for use in a sentence. */
export const ownerName = (owner: StaffOwnerRecord): string =>
  owner.name ? localizeDisplayName(owner.name) : (handleLabel(owner.username) ?? owner.email ?? '');

interface OwnerNameProps {
  /** Placed before the name. */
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

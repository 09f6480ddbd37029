import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import { Facts } from '../../kit';

interface OwnerNameProps {
  /** Comes first. */
  lead?: string;
  name: string;
  username?: string;
}

export const OwnerName = ({ lead, name, username }: OwnerNameProps) => (
  <Facts
    size={14}
    dim={2}
    of={[lead, localizeDisplayName(name), username ? isolateLtr(`@${username}`) : undefined]}
  />
);

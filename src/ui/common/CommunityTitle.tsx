import { people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import type { ChatRecord } from '@/lib/records';
import { Facts } from '../kit';
import { PageName } from './PageName';

interface CommunityTitleProps {
  chat: ChatRecord;
  /** Replaces the chat's own name. */
  title?: string;
  academy?: { name: string } | null;
  /** The header has no title, so this is the page's. */
  isOnly?: boolean;
}

/** The name and member count below the picture on a community's page. */
export function CommunityTitle({
  chat,
  title = chatTitle(chat),
  academy,
  isOnly,
}: CommunityTitleProps) {
  const count = people(chat.member_count, chat.format);
  const hasMembers = chat.kind !== 'dm' && chat.kind !== 'saved'; // these have no member count
  return (
    <>
      <PageName
        name={title}
        isVerified={!!chat.official || !!chat.brand?.verified}
        isOnly={isOnly}
      />
      {hasMembers && <Facts dim={2} center of={[count, academy?.name]} />}
    </>
  );
}

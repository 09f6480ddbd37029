import { people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import type { ChatRecord } from '@/lib/records';
import { Facts } from '../kit';
import { PageName } from './PageName';

interface CommunityTitleProps {
  chat: ChatRecord;
  /** Where it goes by another name than its own. */
  title?: string;
  academy?: { name: string } | null;
  /** The header above has no title, so that this is the page's. */
  isOnly?: boolean;
}

/** Below the picture at the top of a community's page: its name, and how many are in it. */
export function CommunityTitle({
  chat,
  title = chatTitle(chat),
  academy,
  isOnly,
}: CommunityTitleProps) {
  const count = people(chat.member_count, chat.format);
  const hasMembers = chat.kind !== 'dm' && chat.kind !== 'saved'; // those are one person's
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

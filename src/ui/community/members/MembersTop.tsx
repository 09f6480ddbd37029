/*
 * Folds the AddMember form in and out and leads to the screen with the invite links. The rights
 * are read on each render: without isTeam nothing is drawn, and canApprove governs both the row
 * that unfolds the form and the form itself.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';
import { useCommunityRights } from '../../common/community-rights';
import { openScreen } from '../../common/open-screen';
import { GrowIn, Row, Section } from '../../kit';
import { AddMember } from './AddMember';

interface MembersTopProps {
  chat: ChatRecord;
  startAdding?: boolean;
  onAdded: () => void;
}

/** Buttons for the team, to add a member and to open the invite links. */
export function MembersTop({ chat: { id }, startAdding = false, onAdded }: MembersTopProps) {
  const rights = useCommunityRights(id);
  // startAdding only sets the first state; a later change of the prop has no effect.
  const [isAdding, setIsAdding] = useState(startAdding);
  // Rights that aren't known count as none. This return has to stay below the hooks, which must
  // run on every render.
  if (!rights?.isTeam) return null;
  return (
    <>
      <Section>
        {rights.canApprove && (
          <Row
            icon="plus"
            title={t('chatErgonomics.addMembers')}
            accessibilityState={{ expanded: isAdding }}
            chevron={false}
            onPress={() => setIsAdding(!isAdding)}
          />
        )}
        <Row
          icon="link"
          title={t('chatErgonomics.inviteViaLink')}
          onPress={() => openScreen('chat/invites', id)}
        />
      </Section>
      <GrowIn isOpen={isAdding && rights.canApprove}>
        <AddMember chatId={id} onAdded={onAdded} />
      </GrowIn>
    </>
  );
}

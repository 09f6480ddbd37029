import { useState } from 'react';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { Row, Section, Switch } from '../kit';
import { linkableChats } from './linkable-chats';
import { Note } from './Note';

interface LinkedChatsProps {
  companyId: string;
  /** The chats that the company lists. */
  linked: ReadonlySet<string>;
  /** The chat that is being saved. Nothing else can be changed meanwhile. */
  changing: string | null;
  onChange: (chatId: string, isLinked: boolean) => void;
}

/** Chooses which of the user's groups and channels the company's page lists. */
export function LinkedChats({ companyId, linked, changing, onChange }: LinkedChatsProps) {
  const [select] = useState(() => linkableChats(companyId));
  const chats = useStore(select);
  return (
    <Section title={t('brand.manageGroups')}>
      {chats.length === 0 && <Note>{t('brand.noOwnedGroups')}</Note>}
      {chats.map(({ id, title }) => (
        <Row
          key={id}
          title={title}
          right={
            <Switch
              value={linked.has(id)}
              disabled={changing !== null}
              onValueChange={(isLinked) => onChange(id, isLinked)}
            />
          }
        />
      ))}
    </Section>
  );
}

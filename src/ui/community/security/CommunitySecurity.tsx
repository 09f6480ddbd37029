/*
 * Loads a community's security data and shows it under up to three tabs. The tabs get their data
 * from one loaded value. Students and policy also share one supervision object, so a change in
 * either uses the same busy state, while the events are only read.
 */
import { useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { ask } from '@/lib/ask';
import { useDeviceControl } from '@/lib/features';
import { ScreenAwaited, Steps, TextColumn } from '../../kit';
import { EventList } from './EventList';
import { Policy } from './Policy';
import { StudentList } from './StudentList';
import { useSupervision } from './use-supervision';

const TABS = ['students', 'events', 'policy'] as const;
type Tab = (typeof TABS)[number];
const TITLES: Record<Tab, TextKey> = {
  students: 'security.students',
  events: 'security.events',
  policy: 'security.policy',
};

/** The students' devices, the log of their events, and the community's rules. */
export function CommunitySecurity({ id }: { id: string }) {
  const mayRulePlatforms = useDeviceControl('platforms');
  const mayRuleCapture = useDeviceControl('capture');
  // The policy tab needs at least one of the two rights. `Policy` then shows only the switches
  // that belong to the rights given.
  const tabs = TABS.filter((tab) => tab !== 'policy' || mayRulePlatforms || mayRuleCapture);
  const [chosen, setChosen] = useState<Tab>('students');
  // If the policy tab goes away while it is open, because the rights have changed, the students
  // are shown. `chosen` stays as it was.
  const tab = tabs.includes(chosen) ? chosen : 'students';

  const supervision = useSupervision(
    id,
    () => ask('GET /chats/:id/security', { id }),
    (chatId) => chatId === id,
  );
  const { loaded, retry } = supervision;
  if (loaded.kind !== 'ready') {
    return <ScreenAwaited loaded={loaded} retry={retry} />;
  }
  return (
    <>
      <TextColumn>
        <Steps
          evenly
          values={tabs}
          value={tab}
          onChange={setChosen}
          accessibilityLabel={t('security.title')}
          label={(one) => t(TITLES[one])}
        />
      </TextColumn>
      {tab === 'students' && (
        <StudentList id={id} overview={loaded.value} supervision={supervision} />
      )}
      {tab === 'events' && <EventList events={loaded.value.events} />}
      {tab === 'policy' && (
        <Policy id={id} policy={loaded.value.policy} supervision={supervision} />
      )}
    </>
  );
}

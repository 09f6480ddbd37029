/*
 * Loads one academy by its handle and shows its introduction above cards for its support groups.
 * The whole load object goes to useGroupJoining, so that a join can both patch the shown answer
 * and fetch it again, while the page reads only the loaded state and reload. Until the load is
 * ready, a screen titled from the handle stands in. A card learns from the joining set whether it
 * is busy, and hands its group back to join when pressed.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { isolateLtr } from '@/i18n/text';
import type { AcademyRecord } from '@/lib/records';
import { pageName } from '../common/open-page';
import { openScreen } from '../common/open-screen';
import { PageName } from '../common/PageName';
import {
  Avatar,
  Empty,
  Header,
  HeaderAction,
  RiseIn,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Txt,
  useFailureNotice,
  useLoad,
} from '../kit';
import { loadAcademy } from './load-academy';
import { SupportGroup } from './SupportGroup';
import { useGroupJoining } from './use-group-joining';

/** An academy's public page, with the groups of its students. */
export function AcademyPage({ handle }: { handle: string }) {
  const load = useLoad(handle, () => loadAcademy(handle));
  const { loaded, reload } = load;
  const { joining, join } = useGroupJoining(load);
  useFailureNotice(loaded);
  // The hooks have to stay above this early return, because React needs the same hooks in the same
  // order on each render. Below it, loaded.value is known to exist.
  if (loaded.kind !== 'ready') {
    return (
      <Screen>
        <Header title={pageName('academy', handle)} />
        <ScreenAwaited loaded={loaded} retry={reload} />
      </Screen>
    );
  }
  // A role of any kind marks the user as teaching on the cards, but only 'owner' brings the manage
  // action, which opens by id and not by handle.
  const { academy, my_role: role, chats } = loaded.value;
  return (
    <Screen>
      <Header
        title={academy.name}
        right={
          role === 'owner' && (
            <HeaderAction
              title={t('academy.manageHandle')}
              onPress={() => openScreen('academy/manage', academy.id)}
            />
          )
        }
      />
      <SafeScrollView contentContainerStyle={styles.page}>
        <RiseIn style={styles.head}>
          <Introduction academy={academy} />
        </RiseIn>
        <Txt w="bold" size={17} accessibilityRole="header" style={styles.heading}>
          {t('academy.supportGroupsHandle')}
        </Txt>
        {chats.length === 0 && <Empty icon="chats" title={t('academy.noGroupsYetHandle')} />}
        {chats.map((group) => (
          <RiseIn key={group.id}>
            <SupportGroup
              group={group}
              isTeaching={!!role}
              isJoining={joining.has(group.id)}
              onJoin={() => join(group)}
            />
          </RiseIn>
        ))}
      </SafeScrollView>
    </Screen>
  );
}

/**
 * The @ is joined to the handle before isolateLtr, so both are handled as one run of text. An
 * empty about text leaves out its element and with it the extra margin.
 */
const Introduction = ({ academy }: { academy: AcademyRecord }) => (
  <>
    <Avatar uri={academy.avatar} name={academy.name} seed={academy.id} size={72} />
    <PageName name={academy.name} isVerified={academy.verified} />
    <Txt dim={2} center>
      {isolateLtr(`@${academy.handle}`)}
    </Txt>
    {!!academy.about && (
      <Txt center style={styles.about}>
        {academy.about}
      </Txt>
    )}
  </>
);

const styles = StyleSheet.create({
  page: { gap: 12, paddingHorizontal: 16, paddingTop: 20 },
  head: { alignItems: 'center', gap: 4 },
  about: { marginTop: 6, maxWidth: 480 },
  heading: { marginTop: 10 },
});

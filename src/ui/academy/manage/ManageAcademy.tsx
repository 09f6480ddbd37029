/*
 * Loads an academy's team by id and passes it to Team along with the reload that its sheets call
 * after a change. Until then, the awaiting state offers the same reload as its retry.
 */
import { t } from '@/i18n';
import { isolateLtr } from '@/i18n/text';
import { useStore } from '@/lib/store';
import { Header, Screen, ScreenAwaited, useFailureNotice, useLoad } from '../../kit';
import { loadTeam } from './academy-team';
import { Team } from './Team';

/** Where an academy's owner manages its courses and staff. */
export function ManageAcademy({ id }: { id: string }) {
  // Comes from the store and not from the load, so the name can show before the team arrives. If
  // the academy isn't there yet, the header falls back to a general title.
  const academy = useStore(({ myAcademies }) => myAcademies.find((one) => one.id === id));
  const { loaded, reload } = useLoad(id, () => loadTeam(id));
  useFailureNotice(loaded);
  return (
    <Screen>
      <Header
        title={academy?.name ?? t('academy.manage.manageAcademyId')}
        subtitle={academy && isolateLtr(`@${academy.handle}`)}
      />
      {loaded.kind === 'ready' ? (
        <Team academyId={id} team={loaded.value} reload={reload} />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Screen>
  );
}

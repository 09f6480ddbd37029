/*
 * Lets staff decide the open verification requests and switch platforms on or off, all from one
 * loaded record. Both kinds of change edit that record on the screen through `show` and load it
 * again when the server's state may differ. They differ in timing: a switch moves before its
 * request is sent and moves back on failure, while a request leaves the list only after its
 * decision has gone through. The typed counts are kept apart from the loaded record, so loading
 * again doesn't erase them.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { verificationProviderName } from '@/i18n/verification';
import { carryOut } from '@/lib/carry-out';
import { decision } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import type { AdminProviderRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { ConsolePage } from '../../common/ConsolePage';
import { openScreen } from '../../common/open-screen';
import {
  FocusArea,
  HeaderAction,
  Press,
  SafeKeyboardScrollView,
  ScreenAwaited,
  Section,
  Switch,
  Txt,
  useChanges,
  useFailureNotice,
  useLoad,
  usePortions,
} from '../../kit';
import { useDecisions } from '../use-decisions';
import { loadPlatforms, methodLabel } from './platforms';
import { Review } from './Review';

/** The platforms on which accounts can be verified, and the requests that need a review. */
export const AdminVerify = () => (
  <ConsolePage
    title={t('settings.manageVerificationSettings')}
    action={
      <HeaderAction
        title={t('admin.provider.newPlatformId')}
        onPress={() => router.push('/admin/provider/new')}
      />
    }
  >
    <Verification />
  </ConsolePage>
);

function Verification() {
  const { loaded, reload, show } = useLoad('platforms', loadPlatforms, { untilDenied: true });
  useFailureNotice(loaded);
  const [changing, change] = useChanges();
  // The first function takes a decided request out of the loaded list at once, without waiting for
  // the reload that follows. Filtering by id does no harm if the request is already gone.
  const { running, decide } = useDecisions(
    (id) => show((all) => ({ ...all, reviews: all.reviews.filter((one) => one.id !== id) })),
    reload,
  );
  /** The typed count of each review. */
  const [counts, setCounts] = useState<Readonly<Record<string, string>>>({});
  // Falls back to an empty list before loading has finished, because `usePortions` is a hook and
  // must run in every render. The early return for the waiting screen therefore has to stay below
  // it.
  const reviews = loaded.kind === 'ready' ? loaded.value.reviews : [];
  const [shownReviews, moreReviews] = usePortions(reviews);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const { providers } = loaded.value;

  // Changes the one platform on the screen and sends nothing. It starts from the record that
  // `show` passes in, so a switch turned meanwhile on another platform keeps its position.
  const mark = (id: string, enabled: boolean) =>
    show((all) => ({
      ...all,
      providers: all.providers.map((one) => (one.id === id ? { ...one, enabled } : one)),
    }));
  const turn = (id: string, enabled: boolean) =>
    void change(
      id,
      () => {
        // Moves the switch before the request, so it responds to the touch immediately. `changing`
        // holds the platform's id meanwhile, which disables that one switch and leaves the others
        // usable.
        mark(id, enabled);
        return carryOut('PUT /admin/verify/providers/:id', { id, body: { enabled } });
      },
      {
        // The error is announced only if `stays()` allows it, but the switch is turned back in
        // either case. The reload then fetches the actual setting, since a failed request doesn't
        // prove that the server kept the old one.
        failed: (error, stays) => {
          if (stays()) toast(errText(error), 'err');
          mark(id, !enabled);
          reload();
        },
      },
    );

  // The heading counts all open requests, not just the portion that is drawn. An empty count is
  // sent as null, so the server can tell "not given" from a number; a typed "0" is a non-empty
  // text and is sent as it is. To settle a decision whose outcome is unclear, `decision` gets a
  // function that loads the open requests anew instead of relying on the list on the screen.
  return (
    <SafeKeyboardScrollView>
      <FocusArea isList>
        <Section ofWords title={t('admin.reviewRequestsVerify', { length: reviews.length })}>
          {shownReviews.map((review) => (
            <Review
              key={review.id}
              review={review}
              count={counts[review.id] ?? ''}
              onCount={(count) => setCounts((all) => ({ ...all, [review.id]: count }))}
              running={running(review.id)}
              onDecide={(approve) =>
                decide(
                  review.id,
                  approve ? 'approve' : 'reject',
                  t(approve ? 'security.changeApproved' : 'security.changeRejected'),
                  () =>
                    once(
                      'POST /admin/verify/reviews/:id',
                      { id: review.id, body: { approve, metric: counts[review.id] || null } },
                      decision('review', review.id, async () => (await loadPlatforms()).reviews),
                    ),
                )
              }
            />
          ))}
          {moreReviews}
        </Section>
        <Section title={t('admin.platformsVerify')}>
          {providers.map((platform) => (
            <PlatformRow
              key={platform.id}
              title={verificationProviderName(platform.id, platform.name)}
              platform={platform}
              isChanging={changing.has(platform.id)}
              onTurn={(isOn) => turn(platform.id, isOn)}
            />
          ))}
        </Section>
      </FocusArea>
    </SafeKeyboardScrollView>
  );
}

interface PlatformRowProps {
  title: string;
  platform: AdminProviderRecord;
  /**
   * True while the change of this platform is being sent. It disables the switch alone; the row
   * can still be opened.
   */
  isChanging: boolean;
  onTurn: (isOn: boolean) => void;
}

/** Opens the platform's form. The switch beside it acts by itself. */
function PlatformRow({ title, platform, isChanging, onTurn }: PlatformRowProps) {
  return (
    <View style={styles.row}>
      <Press onPress={() => openScreen('admin/provider', platform.id)} style={styles.texts}>
        <Txt size={16}>{title}</Txt>
        <Txt size={13} dim={3}>
          {methodLabel(platform.method ?? '')}
        </Txt>
      </Press>
      <Switch
        accessibilityLabel={title}
        value={Boolean(platform.enabled)}
        disabled={isChanging}
        onValueChange={onTurn}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingEnd: 16 },
  texts: {
    flex: 1,
    minWidth: 0,
    minHeight: 56,
    justifyContent: 'center',
    padding: 8,
    paddingStart: 16,
  },
});

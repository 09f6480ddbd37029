/*
 * Takes the user through the verification of one platform. VerifyFlow finds the platform by its
 * id, and leaves with a notice if it isn't offered. Verification then shows one of three stages,
 * chosen by the attempt alone: no attempt gives the form that asks for a code, an unsettled one
 * gives the code and its check, and a settled one gives the result. The inputs are kept above the
 * stages, so they outlast a change from one to the next.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { verificationProviderCopy } from '@/i18n/verification';
import { goBackOr } from '@/lib/navigation';
import type { VerifyProviderRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import {
  Button,
  FocusArea,
  Header,
  LabelledInput,
  SafeKeyboardScrollView,
  Screen,
  ScreenAwaited,
  useLoad,
  useVisit,
} from '../kit';
import { AttemptResult, isSettled } from './AttemptResult';
import { CodeStage } from './CodeStage';
import { PlaceChooser } from './PlaceChooser';
import { loadVerification, platformName } from './platforms';
import { useAttempt } from './use-attempt';

async function loadPlatform(id: string): Promise<VerifyProviderRecord | null> {
  const { providers } = await loadVerification();
  // Turns a missing platform into null, so that it differs from the undefined of a load that
  // hasn't succeeded.
  return providers.find((provider) => provider.id === id) ?? null;
}

/** Verifies with a code that an account on another platform is the user's. */
export function VerifyFlow({ platformId }: { platformId: string }) {
  // Isn't loaded again: a started verification goes on, even if the platform is no longer offered.
  const { loaded, reload } = useLoad(platformId, () => loadPlatform(platformId), { stays: true });
  // Has three meanings: a record is ready for use, null means that the platform isn't offered, and
  // undefined means that loading goes on or has failed.
  const platform = loaded.kind === 'ready' ? loaded.value : undefined;
  // Stays true while nothing is known, so the user isn't sent away during loading or after a
  // failed load, which can be retried.
  const isOffered = platform !== null;
  const visit = useVisit();
  useEffect(() => {
    const stays = visit();
    // Leaves only for a platform known to be missing, and only during a visit to this screen.
    if (isOffered || !stays) return;
    toast(t('verify.thisVerificationMethodIsCurrentlyUnavailable'), 'err');
    goBackOr('/verify', stays);
  }, [isOffered, visit]);

  if (platform) return <Verification platform={platform} />;
  return (
    <Screen>
      <Header />
      <ScreenAwaited loaded={isOffered ? loaded : LEAVING} retry={reload} />
    </Screen>
  );
}

/**
 * Passed on while the user is being sent back. The load itself is "ready" by then, with null as
 * its value, and has nothing to show.
 */
const LEAVING = { kind: 'loading' } as const;

function Verification({ platform }: { platform: VerifyProviderRecord }) {
  const { id, locations, needs_target, target_label, target_hint } = platform;
  // Starts with the first place. It is empty if the platform has none, and chosenPlace then finds
  // no place either.
  const [placeKey, setPlaceKey] = useState(locations[0]?.key ?? '');
  const [target, setTarget] = useState('');
  const [link, setLink] = useState('');
  const { attempt, isBusy, start, check, drop } = useAttempt();

  // Used both before and after the code is issued, with the same state. The place can thus still
  // be changed later, and the check sends the one chosen at that moment.
  const chooser = <PlaceChooser platform={platform} value={placeKey} onChange={setPlaceKey} />;
  return (
    <Screen>
      <Header title={t('verify.verifyProvider', { name: platformName(platform) })} />
      <SafeKeyboardScrollView bottomOffset={80} contentContainerStyle={styles.content}>
        <FocusArea style={styles.stage}>
          {attempt === null ? (
            <>
              {chooser}
              {needs_target && (
                <LabelledInput
                  ltr
                  code
                  label={
                    verificationProviderCopy(id, 'target_label', target_label) ||
                    platformName(platform)
                  }
                  placeholder={target_hint}
                  maxLength={500}
                  value={target}
                  onChangeText={setTarget}
                />
              )}
              <Button
                title={t('verify.getCodeProvider')}
                disabled={needs_target && target.trim() === ''}
                loading={isBusy}
                onPress={() => start({ provider: id, target, location: placeKey })}
              />
            </>
          ) : isSettled(attempt.status) ? (
            <AttemptResult status={attempt.status} onRetry={drop} />
          ) : (
            <>
              {chooser}
              <CodeStage
                platform={platform}
                code={attempt.code}
                placeKey={placeKey}
                link={link}
                onLink={setLink}
                isBusy={isBusy}
                onCheck={() => check(attempt.id, { location: placeKey, content_url: link.trim() })}
              />
            </>
          )}
        </FocusArea>
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, padding: 16 },
  stage: { flexGrow: 1, gap: 16 },
});

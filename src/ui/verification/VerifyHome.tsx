/*
 * Shows the user's verified accounts and the platforms on which more can be added, both from one
 * load. With a chatId, the same answer also sets off an attempt to join the community, and the
 * requirements that come back appear above the accounts. Unlinking an account loads everything
 * again, and a new answer leads to a new attempt to join. Pressing a platform, or an unmet
 * requirement whose platform is offered, opens that platform's verification.
 */
import { t } from '@/i18n';
import { commaList, inOnePiece, joinFacts, labelled } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { verificationProviderCopy, verificationProviderName } from '@/i18n/verification';
import { carryOut } from '@/lib/carry-out';
import { router } from '@/lib/navigation';
import type {
  VerifiedAccountRecord,
  VerifyProviderRecord,
  VerifyProvidersAnswer,
} from '@/lib/records';
import { screenOf } from '@/lib/screens';
import {
  Empty,
  FocusArea,
  Header,
  IconButton,
  Row,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  showDialog,
  useChanges,
  useFailureNotice,
  useLoad,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { compactNumber } from './compact-number';
import { loadVerification, platformName } from './platforms';
import { RequirementRows } from './RequirementRows';
import { useAdmission } from './use-admission';

/**
 * Stands in for the load's own state once the accounts are there but the answer about joining
 * isn't.
 */
const LOADING = { kind: 'loading' } as const;

const openPlatform = (id: string) => router.push(screenOf('verify', id));

/**
 * The user's accounts on other platforms. With `chatId`, the user joins that community once the
 * accounts meet its requirements.
 */
export function VerifyHome({ chatId }: { chatId?: string }) {
  const { loaded, reload } = useLoad('verification', loadVerification);
  useFailureNotice(loaded);
  // Undefined until the load is ready, which also holds back the attempt to join.
  const known = loaded.kind === 'ready' ? loaded.value : undefined;
  // Null if there is nothing to require, as without a chatId, and undefined while the answer is
  // awaited. The check below must therefore compare with undefined: a test for truth would leave
  // the screen waiting forever on null.
  const requirements = useAdmission(chatId, known);
  return (
    <Screen>
      <Header title={t('settings.verifyMyAccountsSettings')} />
      {known && requirements !== undefined ? (
        <SafeScrollView>
          <FocusArea>
            {requirements && (
              <RequirementRows
                {...requirements}
                platforms={known.providers}
                onPlatform={openPlatform}
              />
            )}
            <Accounts {...known} reload={reload} />
            <Platforms platforms={known.providers} />
          </FocusArea>
        </SafeScrollView>
      ) : (
        // Waits for the requirements too, which would push the rest down under a finger.
        <ScreenAwaited loaded={known ? LOADING : loaded} retry={reload} />
      )}
    </Screen>
  );
}

function Accounts({ accounts, providers, reload }: VerifyProvidersAnswer & { reload: () => void }) {
  // Asked by account id, the same key that is given to change, so only the row concerned has its
  // button disabled.
  const [unlinking, change] = useChanges();
  // Takes the name from the row, since the account itself holds just the platform's id.
  const unlink = (account: VerifiedAccountRecord, name: string) =>
    showDialog(t('verify.unlinkAccountIndex'), t('verify.doYouWantToUnlinkIndex', { name }), [
      { text: t('admin.backDevices'), style: 'cancel' },
      {
        text: t('verify.unlinkAccountIndex'),
        style: 'destructive',
        // Nothing is sent before the user confirms. The list isn't edited here: the reload brings
        // the accounts that remain, along with the current platforms.
        onPress: () =>
          void change(
            account.id,
            () => carryOut('DELETE /verify/accounts/:id', { id: account.id }),
            {
              done: reload,
            },
          ),
      },
    ]);
  return (
    <Section title={t('verify.myVerifiedAccountsIndex')}>
      {accounts.map((account) => (
        <Account
          key={account.id}
          account={account}
          platform={providers.find(({ id }) => id === account.provider_id)}
          isUnlinking={unlinking.has(account.id)}
          onUnlink={(name) => void unlink(account, name)}
        />
      ))}
    </Section>
  );
}

interface AccountProps {
  account: VerifiedAccountRecord;
  /** Undefined if it is no longer offered. */
  platform: VerifyProviderRecord | undefined;
  /**
   * Disables the button, so the same account can't be unlinked twice at once.
   */
  isUnlinking: boolean;
  /**
   * Receives the platform's name as the row shows it, for the question in the dialog.
   */
  onUnlink: (name: string) => void;
}

function Account({ account, platform, isUnlinking, onUnlink }: AccountProps) {
  const { ink3 } = useTheme();
  const { provider_id: id, handle, metric } = account;
  // The account may outlast its platform's offer, so the name must be found from the id even
  // without a record.
  const name = verificationProviderName(id, platform?.name);
  // What the number counts. It is empty if the platform is gone, and the row then shows the bare
  // number after the handle.
  const counted = platform
    ? verificationProviderCopy(id, 'metric_label', platform.metric_label)
    : '';
  const shownHandle = inOnePiece(handle);
  // Only a metric of null or undefined leaves the handle alone. A metric of 0 is shown, and 1500
  // becomes "1.5K".
  return (
    <Row
      icon="verified"
      title={name}
      sub={
        metric == null
          ? shownHandle
          : joinFacts([
              handle,
              counted
                ? t('verify.accountMetric', { LRM, count: compactNumber(metric), counted })
                : LRM + compactNumber(metric),
            ])
      }
      right={
        <IconButton
          icon="close"
          size={18}
          color={ink3}
          label={labelled(t('verify.unlinkAccountIndex'), commaList([name, handle]))}
          disabled={isUnlinking}
          onPress={() => onUnlink(name)}
        />
      }
    />
  );
}

/**
 * Tells how a platform verifies, before the user opens it. Any method other than "manual" and
 * "dm_code" is described as placing a code on the account.
 */
const howText = ({ method }: VerifyProviderRecord): string => {
  if (method === 'manual') return t('verify.withACodeAndReviewByAnIndex');
  return t(
    method === 'dm_code'
      ? 'verify.bySendingAMessageContainingACodeIndex'
      : 'verify.byPlacingACodeOnYourAccountIndex',
  );
};

function Platforms({ platforms }: { platforms: readonly VerifyProviderRecord[] }) {
  // Replaces the whole section, as its title would otherwise stand above nothing.
  if (platforms.length === 0) {
    return (
      <Empty icon="shield" title={t('verify.noVerificationMethodsAreAvailableRightNowIndex')} />
    );
  }
  return (
    <Section title={t('verify.verifyAnAccountIndex')}>
      {platforms.map((platform) => (
        <Row
          key={platform.id}
          icon="shield"
          title={platformName(platform)}
          sub={howText(platform)}
          onPress={() => openPlatform(platform.id)}
        />
      ))}
    </Section>
  );
}

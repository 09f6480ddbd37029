/*
 * Picks the one action or notice that fits the user's standing with the community. The order of
 * the checks matters: a ban hides everything else, a pending request comes before a denial, and
 * only then is asking or joining offered.
 */
import { t } from '@/i18n';
import { Announced, Button } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { AccessRequest } from './AccessRequest';
import { OwnAddress } from './OwnAddress';
import type { Joining } from './use-joining';
import type { CommunityPreview } from './use-preview';

interface WayInProps {
  preview: CommunityPreview;
  joining: Joining;
  onAddEmail: () => void;
}

/** What the user can do to get in. */
export function WayIn({ preview, joining, onAddEmail }: WayInProps) {
  const theme = useTheme();
  // Both ways of asking share join: the request form passes its note, while the plain button calls
  // it without arguments, which keeps the press event from being taken for a note.
  const { isJoining, denial, join } = joining;
  if (preview.banned) {
    return (
      <Announced w="bold" center color={theme.danger}>
        {t('academy.youreBannedFromThisGroupHandle')}
      </Announced>
    );
  }
  // The address card is shown beside whichever notice follows, so another address can be added
  // even while a request is pending or after a denial.
  const isForSubscribers = preview.chat.access_mode === 'subscribers';
  return (
    <>
      {isForSubscribers && (
        <OwnAddress denial={denial} isBusy={isJoining} onAddAnother={onAddEmail} />
      )}
      {preview.request_status === 'pending' ? (
        <Announced w="bold" center color={theme.warn}>
          {t('group.yourRequestIsWaitingForAdminApprovalId')}
        </Announced>
      ) : denial ? (
        <Announced w="bold" center>
          {t('emailAccounts.registrantsOnly')}
        </Announced>
      ) : isForSubscribers ? (
        <AccessRequest isBusy={isJoining} onSend={join} />
      ) : (
        <Button
          title={t(
            preview.chat.visibility === 'public'
              ? 'explore.joinExplore'
              : 'academy.requestToJoinHandle',
          )}
          loading={isJoining}
          onPress={() => join()}
        />
      )}
    </>
  );
}

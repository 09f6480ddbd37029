/*
 * Leads an owner through two steps to give a community to another member. `Choice` takes a
 * username and has a code requested; the heir it hands back is kept in `Transfer`, and having one
 * switches the form to `Confirmation`, which sends the typed code. `isLeaving` is also held in the
 * parent, because it both keeps the page permitted and marks the button as loading. If the server
 * says that the heir is no member, the heir is cleared and the first step returns.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { becoming } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { CODE_LENGTH } from '@/lib/email-code';
import { errText } from '@/lib/error-texts';
import { syncIfSoon, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import { Button, goBack, Input, SafeKeyboardScrollView, Txt, useChange } from '../../kit';
import { typedUsername } from '../typed-username';
import { type Heir, requestCode } from './request-code';

/** Hands a community over to one of its members. A code proves that the owner does it. */
export function Transfer({ id }: { id: string }) {
  // Gives undefined while the store doesn't have the chat, so the subtitle is simply missing then.
  const title = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  // Keeps the screen open after the transfer, which takes the right to it, until it closes.
  const [isLeaving, setLeaving] = useState(false);
  const [heir, setHeir] = useState<Heir | null>(null);
  return (
    <CommunityPage
      id={id}
      title={t('chat.info.transferOwnershipId')}
      subtitle={title}
      may={({ canTransfer }) => canTransfer || isLeaving}
    >
      {() => (
        <SafeKeyboardScrollView contentContainerStyle={styles.form}>
          {heir ? (
            <Confirmation
              id={id}
              heir={heir}
              isRunning={isLeaving}
              onRun={setLeaving}
              onHeirGone={() => setHeir(null)}
            />
          ) : (
            <Choice id={id} onChosen={setHeir} />
          )}
        </SafeKeyboardScrollView>
      )}
    </CommunityPage>
  );
}

const SHORTEST_NAME = 3;

/** The error is about the heir, while its usual text speaks of the user. */
const isNoMember = (error: unknown) => error instanceof ApiError && error.code === 'not_member';

const tellFailure = (error: unknown) =>
  toast(
    isNoMember(error) ? t('chat.transfer.thisPersonMustBeAMemberOfThe') : errText(error),
    'err',
  );

function Choice({ id, onChosen }: { id: string; onChosen: (heir: Heir) => void }) {
  const [username, setUsername] = useState('');
  const [isSending, change] = useChange();
  const isEnough = username.length >= SHORTEST_NAME;
  const start = () => {
    // The keyboard's send key calls this too, and the button's `disabled` doesn't hold that back.
    if (!isEnough) return;
    void change(() => requestCode(id, username), {
      done: onChosen,
      // The message is shown only while `stays()` holds, so a late failure doesn't speak up after
      // the user has moved on.
      failed: (error, stays) => {
        if (stays()) tellFailure(error);
      },
    });
  };
  return (
    <>
      <Txt>{t('chat.transfer.theNewOwnerGetsAllPermissionsYouId')}</Txt>
      <Input
        ltr
        code
        value={username}
        onChangeText={(text) => setUsername(typedUsername(text))}
        placeholder={t('examples.username')}
        accessibilityLabel={t('chatErgonomics.username')}
        returnKeyType="send"
        onSubmitEditing={start}
      />
      <Button
        title={t('chat.transfer.sendConfirmationCodeId')}
        disabled={!isEnough}
        loading={isSending}
        onPress={start}
      />
    </>
  );
}

/**
 * The check reads the chat again and judges by the user's own role: null while they are still the
 * owner, true once they aren't. Losing that role is the sign that the transfer went through, even
 * if the answer to the request itself never arrived.
 */
const makeOwner = (id: string, code: string) =>
  once(
    'POST /chats/:id/transfer/confirm',
    { id, body: { code } },
    becoming(`owner of ${id}`, async () =>
      (await ask('GET /chats/:id', { id })).chat.role === 'owner' ? null : true,
    ),
  );

interface ConfirmationProps {
  id: string;
  heir: Heir;
  isRunning: boolean;
  onRun: (isRunning: boolean) => void;
  /** The heir has left the community meanwhile. */
  onHeirGone: () => void;
}

/**
 * The typed code lives here, so it is dropped when the heir is cleared, and a later heir starts
 * with an empty field.
 */
function Confirmation({ id, heir, isRunning, onRun, onHeirGone }: ConfirmationProps) {
  const [code, setCode] = useState('');
  // The hook's own running state is ignored, since `isRunning` from the parent covers a longer
  // time: it isn't reset after a success.
  const [, change] = useChange();
  // The input strips everything but digits and cuts the rest to `CODE_LENGTH`, so reaching that
  // length means that the code is complete.
  const isWhole = code.length === CODE_LENGTH;

  const confirm = () => {
    if (!isWhole) return;
    // Must come before the request. The sync within `work` can bring in the new role, and without
    // this flag the page would lose its permission before the success is told.
    onRun(true);
    const work = async () => {
      await makeOwner(id, code);
      await syncIfSoon();
    };
    void change(work, {
      done: (_, stays) => {
        // Without this check, `goBack` could close some other screen that the user has opened
        // meanwhile.
        if (!stays()) return;
        toast(t('chat.transfer.nowOwnsTheCommunityAndYouAreId', { arg1: heir.name }));
        goBack();
      },
      failed: (error, stays) => {
        // Ends the exception for the page's permission and frees the button for another try. This
        // and `onHeirGone` run whether or not the screen stays; only the message depends on that.
        onRun(false);
        if (stays()) tellFailure(error);
        if (isNoMember(error)) onHeirGone();
      },
    });
  };
  return (
    <>
      <Txt accessibilityLiveRegion="polite">
        {t('chat.transfer.weEmailedYouACodeEnterItId', { ...heir })}
      </Txt>
      <Input
        ltr
        value={code}
        onChangeText={(text) => setCode(text.replace(/\D/g, '').slice(0, CODE_LENGTH))}
        placeholder="000000"
        accessibilityLabel={t('emailAccounts.codeLabel')}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        onSubmitEditing={confirm}
      />
      <Button
        title={t('chat.transfer.transferOwnershipId')}
        disabled={!isWhole}
        loading={isRunning}
        onPress={confirm}
      />
      <Txt size={12.5} dim={3}>
        {t('chat.transfer.theCodeIsValidFor10MinutesId')}
      </Txt>
    </>
  );
}

const styles = StyleSheet.create({ form: { gap: 14, padding: 16 } });

import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { CODE_LENGTH } from '@/lib/email-code';
import { errText } from '@/lib/error-texts';
import type { TransferAnswer } from '@/lib/records';
import { sync, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Button,
  goBack,
  Input,
  SafeKeyboardScrollView,
  Txt,
  useChange,
  type Visit,
} from '../../kit';

type Heir = TransferAnswer['to'];

/** An owner hands a community over to one of its members, and proves with a code that it is them. */
export function Transfer({ id }: { id: string }) {
  const title = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  // The right to do it goes while it is done, the screen only after that.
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
            <Confirmation id={id} heir={heir} isRunning={isLeaving} onRun={setLeaving} />
          ) : (
            <Choice id={id} onChosen={setHeir} />
          )}
        </SafeKeyboardScrollView>
      )}
    </CommunityPage>
  );
}

const SHORTEST_NAME = 3;

function Choice({ id, onChosen }: { id: string; onChosen: (heir: Heir) => void }) {
  const [username, setUsername] = useState('');
  const [isSending, change] = useChange();
  const isEnough = username.length >= SHORTEST_NAME;
  const start = () => {
    if (!isEnough) return;
    void change(() => ask('POST /chats/:id/transfer', { id, body: { username } }), {
      done: ({ to }) => onChosen(to),
      failed: (error, stays) => {
        if (!stays()) return;
        const isStranger = error instanceof ApiError && error.code === 'not_member';
        toast(isStranger ? t('chat.transfer.thisPersonMustBeAMemberOfThe') : errText(error), 'err');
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
        onChangeText={(text) => setUsername(text.replace(/[^A-Za-z0-9_@]/g, '').toLowerCase())}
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

interface ConfirmationProps {
  id: string;
  heir: Heir;
  isRunning: boolean;
  onRun: (isRunning: boolean) => void;
}

/** Whether the server may have done it all the same: its answer was lost, or it knows another owner by now. */
const isDoubtful = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 0 || error.status === 403);

function Confirmation({ id, heir, isRunning, onRun }: ConfirmationProps) {
  const [code, setCode] = useState('');
  const [, change] = useChange();
  const isWhole = code.length === CODE_LENGTH;

  const confirm = () => {
    if (!isWhole) return;
    const leave = async (stays: Visit) => {
      await sync();
      if (!stays()) return;
      toast(t('chat.transfer.nowOwnsTheCommunityAndYouAreId', { arg1: heir.name }));
      goBack();
    };
    const work = async () => {
      await ask('POST /chats/:id/transfer/confirm', { id, body: { code } });
      void sync(true);
    };
    const failed = async (error: unknown, stays: Visit) => {
      if (isDoubtful(error)) await sync(true);
      if (useStore.getState().chats[id]?.role === 'admin') return leave(stays);
      onRun(false);
      if (stays()) toast(errText(error), 'err');
    };
    onRun(true);
    void change(work, {
      done: (_, stays) => void leave(stays),
      failed: (...failure) => void failed(...failure),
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

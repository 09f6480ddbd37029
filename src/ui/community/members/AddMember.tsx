/*
 * A form with a single username field, sent with the button or the keyboard's key. The server
 * either adds the person or invites them, and the toast tells which. After a success the parent is
 * told through `onAdded` and the store is synced.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { Button, Input, Section, useChange } from '../../kit';
import { typedUsername } from '../typed-username';

/** Adds somebody by username, or invites them. */
export function AddMember({ chatId, onAdded }: { chatId: string; onAdded: () => void }) {
  // Holds the text as `typedUsername` returns it, so what is shown is also what is sent.
  const [username, setUsername] = useState('');
  const [isAdding, change] = useChange();
  const send = () => carryOut('POST /chats/:id/members', { id: chatId, body: { username } });
  const add = () =>
    change(send, {
      done: (answer, stays) => {
        // Any other status counts as added.
        const isInvited = answer.status === 'invited';
        // Only the toast depends on the user still being here; the parent and the store are
        // updated in either case.
        if (stays())
          toast(
            t(isInvited ? 'chat.info.theAccountIsHiddenSoWeSentId' : 'chat.info.addedToTheGroupId'),
          );
        setUsername((now) => (now === username ? '' : now)); // the next name may already be typed
        onAdded();
        void sync(true);
      },
    });
  // Neither way of sending works with an empty name. The submit behaviour keeps the field focused,
  // so the next name can be typed at once.
  return (
    <Section title={t('chat.info.addAMemberByUsernameId')}>
      <View style={styles.form}>
        <Input
          ltr
          code
          autoFocus
          value={username}
          placeholder={t('examples.username')}
          accessibilityLabel={t('chat.info.addAMemberByUsernameId')}
          onChangeText={(text) => setUsername(typedUsername(text))}
          onSubmitEditing={username ? () => void add() : undefined}
          submitBehavior="submit"
          returnKeyType="done"
        />
        <Button
          title={t('academy.manage.addId')}
          disabled={!username}
          loading={isAdding}
          onPress={() => void add()}
        />
      </View>
    </Section>
  );
}

const styles = StyleSheet.create({ form: { gap: 10, padding: 16 } });

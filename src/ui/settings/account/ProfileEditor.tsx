/*
 * Edits the user's name and bio, and shows the username as fixed text. What the user types is kept
 * apart from the stored account: a field shows the typed text if there is one, and otherwise the
 * account's value. Saving first fetches the account anew, fills the untouched fields from it,
 * sends both fields, and fetches once more so that the store holds the result.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { withAt } from '@/i18n/text';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { router } from '@/lib/navigation';
import { refreshMe, useStore } from '@/lib/store';
import {
  Button,
  Header,
  LabelledInput,
  SafeKeyboardScrollView,
  Screen,
  Txt,
  useFormSaving,
} from '../../kit';

/**
 * Compared with the trimmed name, so " a " counts as one character and leaves the save button
 * disabled.
 */
const SHORTEST_NAME = 2;
const LONGEST_NAME = 40;
/**
 * Limits the input and feeds the counter below it: a bio of 45 characters shows 115 left. The
 * counter uses the text before trimming, so spaces at the ends count too.
 */
const LONGEST_BIO = 160;

/** Edits what others see of the user. */
export function ProfileEditor() {
  const me = useStore((state) => state.me);
  // The account may load after the screen opens. Its values count until the user types.
  const [typedName, setName] = useState<string>();
  // Undefined means untouched, which differs from an empty string: a bio that the user has cleared
  // must stay empty and not fall back to the stored one.
  const [typedBio, setBio] = useState<string>();
  const name = typedName ?? me?.name ?? '';
  const bio = typedBio ?? me?.bio ?? '';
  // Gets the typed values rather than the shown ones, so these stay undefined when the account
  // merely loads late.
  const [isSaving, sendForm] = useFormSaving(typedName, typedBio);

  const save = async () => {
    const { user } = await refreshMe(); // it may have been changed on another device
    // Both fields are always part of the body, so an untouched one must carry the newest value. If
    // the user typed only a bio here and changed the name on another device meanwhile, the fresh
    // name is sent, where the copy from `me` could undo that change.
    const body = { name: (typedName ?? user.name)?.trim(), bio: (typedBio ?? user.bio)?.trim() };
    await ask('PATCH /me', { body });
    // Brings the saved values into the store, from which other screens such as the settings tab
    // read the name.
    await refreshMe();
  };

  return (
    <Screen>
      <Header title={t('settings.editAccountProfile')} />
      <SafeKeyboardScrollView bottomOffset={60} contentContainerStyle={styles.form}>
        <LabelledInput
          label={t('admin.provider.nameId')}
          value={name}
          onChangeText={setName}
          placeholder={t('profile.yourNameProfile')}
          maxLength={LONGEST_NAME}
        />
        <View style={styles.field}>
          <LabelledInput
            multiline
            label={t('profile.bioProfile')}
            value={bio}
            onChangeText={setBio}
            placeholder={t('settings.writeAOneLineBioProfile')}
            maxLength={LONGEST_BIO}
            style={styles.bio}
          />
          <View style={styles.notes}>
            <Txt size={12.5} dim={3} style={styles.hint}>
              {t('settings.visibleWhenPeopleOpenYourProfileInProfile')}
            </Txt>
            <Txt size={12.5} dim={3}>
              {formatNumber(LONGEST_BIO - bio.length)}
            </Txt>
          </View>
        </View>
        <View style={styles.field}>
          <LabelledInput
            ltr
            code
            readOnly
            label={t('settings.usernameProfile')}
            value={withAt(me?.username)}
            style={styles.fixed}
          />
          <Txt size={12.5} dim={3}>
            {t('settings.youCantChangeYourUsernameProfile')}
          </Txt>
        </View>
        <Button
          title={t('academy.manage.saveId')}
          disabled={name.trim().length < SHORTEST_NAME}
          loading={isSaving}
          onPress={() =>
            sendForm(
              () => insist(save),
              () => router.back(),
            )
          }
        />
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  form: { gap: 18, padding: 16 },
  field: { gap: 6 },
  bio: { minHeight: 92, textAlignVertical: 'top' },
  notes: { flexDirection: 'row', gap: 12 },
  hint: { flex: 1, minWidth: 0 },
  fixed: { opacity: 0.6 },
});

/*
 * Lets a manager change a company's name, description and photo, and link or unlink chats. Saving
 * the profile and changing a link share one `useShownChange`, whose running key is 'profile' or
 * the id of the chat. While either runs, the profile's fields and buttons are locked. Edits are
 * kept apart from the loaded record and laid over it for display.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import {
  type BrandWords,
  isBrandName,
  linkBrandChat,
  LONGEST_ABOUT,
  LONGEST_NAME,
  saveBrandProfile,
  wordsOf,
} from '@/lib/brand-api';
import { errText } from '@/lib/error-texts';
import type { BrandDetailsRecord } from '@/lib/records';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { Button, LabelledInput } from '../kit';
import { useTheme } from '../kit/look/theme';
import { BrandPhoto } from './BrandPhoto';
import { demandLinkable } from './linkable-chats';
import { LinkedChats } from './LinkedChats';
import { useShownChange } from './use-shown-change';

interface BrandEditorProps {
  details: BrandDetailsRecord;
  refresh: () => Promise<void>;
}

/** Edits the company's profile and the list of its groups. */
export function BrandEditor({ details: { brand, chats }, refresh }: BrandEditorProps) {
  const theme = useTheme();
  const { id } = brand;
  // Holds just the fields that the user has touched.
  const [typed, setTyped] = useState<Partial<BrandWords>>({});
  // Later spreads win, so a typed field hides the loaded one. With only `about` typed, the name
  // still follows the record when it is refreshed.
  const { name, about } = { ...wordsOf(brand), ...typed };
  /** Stays in view after saving, since the company's own photo is updated a while later. */
  const [photo, setPhoto] = useState<string | null>(null);
  // The photo that was last saved from here, compared with `photo` to tell whether there is a new
  // one to send.
  const [savedPhoto, setSavedPhoto] = useState<string | null>(null);
  // Reads the company's details and the app's store again side by side. The promise fails if
  // either of them does.
  const [running, change] = useShownChange(() => Promise.all([refresh(), sync(true)]));
  const isBusy = running !== null;

  const saveProfile = () =>
    change(
      'profile',
      async () => {
        // Sends null when the photo is unchanged. At first both are null; after saving photo A
        // both are A, so another save sends null again, and picking B sends B.
        await saveBrandProfile(id, typed, photo === savedPhoto ? null : photo);
        // Set only after the save has succeeded, so a failed one leaves the photo to be sent with
        // the next try.
        setSavedPhoto(photo);
      },
      () => toast(t('brand.saved')),
    );
  const link = (chatId: string, isLinked: boolean) =>
    change(chatId, async () => {
      // Comes first, so that an error thrown here stops the change before any request is made.
      demandLinkable(chatId, id);
      await linkBrandChat(id, chatId, isLinked);
    });

  return (
    <>
      <View style={[styles.profile, { backgroundColor: theme.surface }]}>
        <BrandPhoto
          uri={photo ?? brand.avatar}
          name={name}
          seed={id}
          disabled={isBusy}
          onPick={setPhoto}
          onFail={(error) => toast(errText(error), 'err')}
        />
        <LabelledInput
          label={t('brand.name')}
          value={name}
          maxLength={LONGEST_NAME}
          editable={!isBusy}
          onChangeText={(text) => setTyped({ ...typed, name: text })}
        />
        <LabelledInput
          multiline
          label={t('brand.about')}
          value={about}
          maxLength={LONGEST_ABOUT}
          editable={!isBusy}
          onChangeText={(text) => setTyped({ ...typed, about: text })}
          style={styles.about}
        />
        <Button
          title={t('academy.manage.saveId')}
          disabled={isBusy || !isBrandName(name)}
          loading={running === 'profile'}
          onPress={saveProfile}
        />
      </View>
      <LinkedChats
        companyId={id}
        linked={new Set(chats.map((chat) => chat.id))}
        changing={running}
        onChange={link}
      />
    </>
  );
}

const styles = StyleSheet.create({
  profile: { gap: 12, padding: 16 },
  about: { minHeight: 96, textAlignVertical: 'top' },
});

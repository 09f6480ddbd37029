/** A picture becomes an emoji: it is uploaded first, then named. */

import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { carryOut, carryPicture } from '@/lib/carry-out';
import { fetchPack } from '@/lib/emoji';
import { uploadFile } from '@/lib/media';
import type { UploadedEmojiAnswer } from '@/lib/records';
import { galleryPermission } from '@/lib/share';
import { toast } from '@/lib/toast';
import { deleteFile } from '@/platform/files';
import { pickSquarePhoto } from '@/platform/photo-picker';
import { type Picture, saveAsSquare } from '@/platform/pictures';
import { Button, Input, Press, Sheet, Txt, useChange, chosenByArrows } from '../kit';
import { useTheme } from '../kit/look/theme';

/**
 * Side of the square that a picked picture is saved as before it is uploaded.
 */
const SIDE = 160;
const LONGEST_NAME = 24;
/**
 * Split at single spaces, so a doubled space would add an empty choice. The first one is
 * preselected.
 */
const ALTS = '🙂 😂 😍 😎 🔥 🚀 💰 📈 📉 🎯 👍 ❤️ 👏 🙏 💎 ⚡ ✅ ❌ 👑 🎉'.split(' ');

/**
 * The server's answer with the target added, so the sheet still knows which add cell the upload
 * began from.
 */
export interface UploadedEmoji extends UploadedEmojiAnswer {
  isForCommunity: boolean;
}

/** The picture of a new emoji; null when the user has chosen none. */
export async function pickEmojiPicture(): Promise<Picture | null> {
  // The picker opens only once access is granted. A refusal shows a message and returns null,
  // which callers handle just like a cancelled pick.
  const { granted } = await galleryPermission();
  if (granted) return pickSquarePhoto();
  toast(t('EmojiGifPanel.allowAccessToPhotosEmojigifpanel'), 'err');
  return null;
}

/**
 * Saves a square copy, uploads it and deletes the copy again. The result is not an emoji yet: its
 * id has to be registered by the sheet.
 */
export async function uploadEmoji(
  picked: Picture,
  isForCommunity: boolean,
): Promise<UploadedEmoji> {
  // Stays outside the `try`, because `uri` exists only if this succeeds; a failure here goes
  // straight to the caller.
  const { uri } = await saveAsSquare(picked, SIDE);
  try {
    const answer = await carryPicture(() =>
      uploadFile<UploadedEmojiAnswer>(uri, { kind: 'emoji' }, 'image/png'),
    );
    return { ...answer, isForCommunity };
  } finally {
    // Runs after success and failure alike. It is not awaited and its own failure is swallowed, so
    // a leftover file neither delays the answer nor hides an upload error.
    deleteFile(uri).catch(() => undefined);
  }
}

interface NewEmojiSheetProps {
  /**
   * Null keeps the sheet closed. The caller's `onClose` has to set it back to null for the sheet
   * to disappear.
   */
  uploaded: UploadedEmoji | null;
  chatId?: string;
  onClose: () => void;
}

/** Names an uploaded picture. Only then does it become an emoji. */
export function NewEmojiSheet({ uploaded, chatId, onClose }: NewEmojiSheetProps) {
  const theme = useTheme();
  const [name, setName] = useState('');
  const [alt, setAlt] = useState(ALTS[0]!);
  const [isBusy, change] = useChange();
  // Must stay below the hooks: React needs the same hooks in the same order on every render,
  // whether or not there is a picture.
  if (!uploaded) return null;
  const { id, url, isForCommunity } = uploaded;

  const register = async () => {
    // The name is trimmed, and one of blanks only is replaced by the translated word, so it is not
    // sent blank. `chat` is included only for a community emoji with a chat id; for the collection
    // the field is left out altogether.
    const emoji = {
      id,
      name: name.trim() || t('EmojiGifPanel.emojiEmojigifpanel'),
      alt,
      ...(isForCommunity && chatId && { chat: chatId }),
    };
    // Awaited, so a refusal rejects `register` and the pack is not requested.
    await carryOut('POST /emoji', { body: emoji });
    // Not awaited and its failure ignored: the emoji is already registered by now, so a failed
    // reload must not make adding it look failed.
    fetchPack(chatId).catch(() => undefined);
  };
  const title = t(
    isForCommunity
      ? 'EmojiGifPanel.newCommunityEmojiEmojigifpanel'
      : 'EmojiGifPanel.newEmojiForYourCollectionEmojigifpanel',
  );
  // While the request runs the sheet is locked and the button shows that it is loading. The
  // picture comes from the uploaded `url`, since the local copy is already being deleted.
  return (
    <Sheet
      open
      onClose={onClose}
      locked={isBusy}
      keyboardAware
      accessibilityLabel={title}
      bodyStyle={styles.form}
      footer={
        <Button
          title={t('EmojiGifPanel.addEmojiEmojigifpanel')}
          loading={isBusy}
          onPress={() =>
            void change(register, {
              // Closing comes through the caller, whose `onClose` clears the uploaded picture and
              // thereby removes this sheet.
              done: () => {
                toast(t('EmojiGifPanel.emojiAddedEmojigifpanel'));
                onClose();
              },
            })
          }
        />
      }
    >
      <View style={styles.head}>
        <Image source={url} contentFit="contain" accessible={false} style={styles.picture} />
        <View style={styles.texts}>
          <Txt size={16} w="bold">
            {title}
          </Txt>
          <Txt size={13} dim={2}>
            {t('EmojiGifPanel.nameItAndChooseTheClosestStandardEmojigifpanel')}
          </Txt>
        </View>
      </View>
      <Input
        value={name}
        onChangeText={setName}
        maxLength={LONGEST_NAME}
        placeholder={t('EmojiGifPanel.emojiNameEmojigifpanel')}
      />
      <View role="radiogroup" {...chosenByArrows} style={styles.alts}>
        {ALTS.map((one) => (
          <Press
            key={one}
            role="radio"
            accessibilityLabel={one}
            accessibilityState={{ checked: one === alt }}
            onPress={() => setAlt(one)}
            style={[styles.alt, one === alt && { backgroundColor: theme.accentSoft }]}
          >
            <Txt size={22} center style={styles.altText}>
              {one}
            </Txt>
          </Press>
        ))}
      </View>
      <Txt size={12.5} dim={2}>
        {t('EmojiGifPanel.theStandardEmojiAppearsInTheMessageEmojigifpanel')}
      </Txt>
    </Sheet>
  );
}

/**
 * The choices have a fixed width and wrap, so the number in a row follows from the width of the
 * sheet.
 */
const styles = StyleSheet.create({
  form: { gap: 14, paddingHorizontal: 16, paddingVertical: 8 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  picture: { width: 64, height: 64 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  alts: { flexDirection: 'row', flexWrap: 'wrap', gap: 4 },
  alt: {
    width: 42,
    minHeight: 42,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  altText: { lineHeight: 30, paddingHorizontal: 0 },
});

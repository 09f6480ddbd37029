/*
 * Draws the app's own emoji, the user's made and saved ones and, within a chat, that chat's pack
 * as one list of titled rows. The pack is read from a shared store under the chat's key, and an
 * effect requests it when it is missing or stale. A tap hands the emoji to the caller, while a
 * long press asks for removal and then requests the pack again, which updates the rows through the
 * store. An add cell picks and uploads a picture, whose answer is held in state until the naming
 * sheet closes.
 */
import { memo, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import {
  type EmojiRecord,
  fetchPack,
  getOfficialEmoji,
  isFreshPack,
  packKey,
  usePacks,
} from '@/lib/emoji';
import { askFirst, Icon, leavesFocus, Press, Txt, useChange } from '../kit';
import { useTheme } from '../kit/look/theme';
import { Emo } from '../message/Emo';
import { CellRows, cellRows, usePanelWidth } from './CellRows';
import { NewEmojiSheet, pickEmojiPicture, type UploadedEmoji, uploadEmoji } from './NewEmoji';

const COLUMNS = 7;

type Removal = 'owned' | 'saved';
type Cell = { emoji: EmojiRecord; removal?: Removal } | { addsTo: 'collection' | 'community' };

/**
 * An undefined list gives no cells, so the grid can be drawn before the pack has arrived.
 */
const removable = (list: readonly EmojiRecord[] | undefined, removal?: Removal): Cell[] =>
  (list ?? []).map((emoji) => ({ emoji, removal }));

/**
 * Nobody waits for this request, so its failure is caught here; otherwise it would surface as an
 * unhandled rejection.
 */
const refresh = (chatId: string | undefined) => void fetchPack(chatId).catch(() => undefined);

/** `settled` also after a failure: the server may have removed it, though its answer was lost. */
async function askToRemove(emoji: EmojiRecord, removal: Removal, settled: () => void) {
  const isOwned = removal === 'owned';
  await askFirst(
    emoji.name,
    t(
      isOwned
        ? 'EmojiGifPanel.deleteThisEmojiMessagesThatContainItEmojigifpanel'
        : 'EmojiGifPanel.removeThisEmojiFromYourCollectionEmojigifpanel',
    ),
    {
      text: t(isOwned ? 'admin.chat.deleteId' : 'EmojiGifPanel.removeEmojigifpanel'),
      style: 'destructive',
      onPress: async () => {
        const { id } = emoji;
        const removed = isOwned
          ? carryOut('DELETE /emoji/:id', { id })
          : carryOut('DELETE /emoji/:id/save', { id });
        // `finally` runs `settled` on either outcome and then passes a failure on to whoever
        // awaits this handler.
        await removed.finally(settled);
      },
    },
  );
}

interface CustomGridProps {
  chatId?: string;
  canManage: boolean;
  onPick: (emoji: EmojiRecord) => void;
}

/** The app's own emoji, the user's collection and the community's pack. */
export const CustomGrid = memo(function CustomGrid({ chatId, canManage, onPick }: CustomGridProps) {
  const theme = useTheme();
  // Rounded down so that seven cells fit in one row: a width of 360 gives 51, and 7 * 51 = 357.
  const side = Math.floor(usePanelWidth() / COLUMNS);
  const pack = usePacks((packs) => packs[packKey(chatId)]);
  // A stamp of 0 counts as missing. Only this boolean is an effect dependency, so storing a newly
  // fetched pack does not request it again, while a stamp reset to 0 under an open grid does.
  const isOutdated = !pack || pack.at === 0;
  useEffect(() => {
    // Freshness is read straight from the store when the effect runs, so a pack that merely grows
    // old while the grid stays open triggers nothing.
    if (isOutdated || !isFreshPack(usePacks.getState()[packKey(chatId)])) refresh(chatId);
  }, [chatId, isOutdated]);

  const [isBusy, change] = useChange();
  const [uploaded, setUploaded] = useState<UploadedEmoji | null>(null);
  const add = async (isForCommunity: boolean) => {
    const picked = await pickEmojiPicture();
    // A cancelled or refused pick yields null and ends here. Otherwise the upload's answer goes to
    // `setUploaded`, which opens the sheet.
    if (picked) await change(() => uploadEmoji(picked, isForCommunity), { done: setUploaded });
  };

  const { mine, saved, chat } = pack?.data ?? {};
  // The community section needs a chat, and then either the right to manage or at least one emoji.
  // A manager of an empty pack therefore sees the add cell alone, and other members see no
  // section. Without that right `removal` stays undefined.
  const rows = [
    ...cellRows(t('chat.reactions.kelvorEmojiId'), removable(getOfficialEmoji()), COLUMNS),
    ...cellRows<Cell>(
      t('EmojiGifPanel.myCollectionEmojigifpanel'),
      [{ addsTo: 'collection' }, ...removable(mine, 'owned'), ...removable(saved, 'saved')],
      COLUMNS,
    ),
    ...(chatId !== undefined && (canManage || (chat ?? []).length > 0)
      ? cellRows<Cell>(
          t('EmojiGifPanel.communityEmojiEmojigifpanel'),
          [
            ...(canManage ? [{ addsTo: 'community' } as const] : []),
            ...removable(chat, canManage ? 'owned' : undefined),
          ],
          COLUMNS,
        )
      : []),
  ];

  const cell = [styles.cell, { width: side, height: side }];
  const draw = (one: Cell) => {
    if ('addsTo' in one) {
      return (
        <Press
          key={one.addsTo}
          accessibilityLabel={t('EmojiGifPanel.addEmojiEmojigifpanel')}
          accessibilityState={{ busy: isBusy }}
          disabled={isBusy}
          dim={false}
          onPress={() => void add(one.addsTo === 'community')}
          style={cell}
        >
          <View style={[styles.add, { borderColor: theme.ink3 }]}>
            {isBusy ? (
              <ActivityIndicator size="small" color={theme.accent} />
            ) : (
              <Icon name="plus" size={18} color={theme.ink2} />
            )}
          </View>
        </Press>
      );
    }
    // Without `removal` the long press is left unset. The picture keeps a margin of 14 until it
    // reaches 36: a side of 45 gives 31, a side of 51 gives 36.
    const { emoji, removal } = one;
    return (
      <Press
        key={emoji.id}
        accessibilityLabel={emoji.name || emoji.alt}
        haptic={false}
        onPress={() => onPick(emoji)}
        onLongPress={removal && (() => void askToRemove(emoji, removal, () => refresh(chatId)))}
        style={cell}
        {...leavesFocus}
      >
        <Emo id={emoji.id} size={Math.min(36, side - 14)} alt={emoji.alt} />
      </Press>
    );
  };
  // The sheet is keyed by the uploaded id, so each new picture starts with an empty name and the
  // default standard emoji.
  return (
    <>
      <CellRows
        rows={rows}
        draw={draw}
        footer={
          <Txt size={11.5} dim={2} center style={styles.hint}>
            {t('EmojiGifPanel.tapToUploadAnEmojiFromYourEmojigifpanel')}
          </Txt>
        }
      />
      <NewEmojiSheet
        key={uploaded?.id}
        uploaded={uploaded}
        chatId={chatId}
        onClose={() => setUploaded(null)}
      />
    </>
  );
});

const styles = StyleSheet.create({
  cell: { alignItems: 'center', justifyContent: 'center' },
  add: {
    width: 36,
    height: 36,
    borderRadius: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    alignItems: 'center',
    justifyContent: 'center',
  },
  hint: { padding: 16 },
});

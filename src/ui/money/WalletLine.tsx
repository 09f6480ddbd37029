/*
 * Draws one entry of the wallet's ledger: an icon, a title with the date and note below it, and
 * the signed amount. The kind chooses title and icon from a table, and the sign of the amount
 * decides the colours. For money coming in, a plus replaces the icon of the kind.
 */
import { StyleSheet, View } from 'react-native';
import { direction, t, type TextKey } from '@/i18n';
import { dateTime } from '@/i18n/format';
import { formatUsd, precisionOf } from '@/lib/currency';
import type { WalletLedgerRecord } from '@/lib/records';
import { Icon, type IconName, legible, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

/**
 * Not drawn directly: `legible` gets it together with the surface of the theme, and its result is
 * the colour used.
 */
const GAIN = '#2EAD5B';

/**
 * A map finds only its own entries. In a plain object, a kind such as 'constructor' would find an
 * inherited property instead of nothing.
 */
const KINDS = new Map<string, readonly [title: TextKey, icon: IconName]>(
  Object.entries({
    free: ['wallet.freeTrialCredit', 'chats'],
    reply: ['wallet.supportBotReplyWallet', 'chats'],
    check: ['wallet.messageCheckWallet', 'chats'],
    ingest: ['wallet.preparingAReferenceForTheSupportBotWallet', 'chats'],
    storage: ['chat.files.permanentStorageId', 'folder'],
    viewer: ['wallet.newCourseStudentWallet', 'grad'],
  }),
);

/** A payment from the wallet or into it. */
export function WalletLine({ line }: { line: WalletLedgerRecord }) {
  const theme = useTheme();
  const { kind, amount, created_at: time } = line;
  const note = line.note ?? '';
  // An unknown kind still gives a complete line: its raw name becomes the title, with the general
  // icon.
  const [key, icon] = KINDS.get(kind) ?? [undefined, 'chats' as const];
  const title = key ? t(key) : kind;
  // Zero isn't a gain, so such a line keeps the icon of its kind and the ordinary text colour.
  const isGain = amount > 0;
  const gain = legible(GAIN, theme.surface);
  // The note is left out if it is empty or only repeats the title, as when an unknown kind 'bonus'
  // has the note 'bonus'. The two invisible characters isolate its direction, so that a note in a
  // script running the other way doesn't reorder the date and the dot.
  const facts = [dateTime(time, {}), note !== '' && note !== title && `\u2068${note}\u2069`];
  return (
    <View style={[styles.line, { backgroundColor: theme.surface }]}>
      <Icon name={isGain ? 'plus' : icon} size={20} color={isGain ? gain : theme.ink3} />
      <View style={styles.words}>
        <Txt>{title}</Txt>
        <Txt size={12.5} dim={3} numberOfLines={1} style={styles.facts}>
          {facts.filter(Boolean).join(' · ')}
        </Txt>
      </View>
      <Txt w="bold" color={isGain ? gain : theme.ink}>
        {formatUsd(amount, { showPositive: true, precision: precisionOf(amount) })}
      </Txt>
    </View>
  );
}

/**
 * `minWidth: 0` lets the middle column shrink, so a long note is cut off at the end of its line
 * and doesn't push the amount out of the row.
 */
const styles = StyleSheet.create({
  line: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  words: { flex: 1, minWidth: 0 },
  /** Keeps the date first, also if the note is in another script. */
  facts: { writingDirection: direction },
});

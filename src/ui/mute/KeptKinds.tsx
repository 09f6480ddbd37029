/*
 * Lists a switch for each kind of notification that can be kept through a custom mute. It holds no
 * state: a switch sends the parent a whole new list.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { allowsMuteKind, MUTE_KINDS } from '@/lib/mute';
import type { ChatRecord, MuteKind } from '@/lib/records';
import { Caption, Row, Switch } from '../kit';

interface KeptKindsProps {
  chats: readonly ChatRecord[];
  keep: readonly MuteKind[];
  onChange: (keep: MuteKind[]) => void;
  disabled: boolean;
}

/** The kinds of notification that a custom mute lets through. */
export function KeptKinds({ chats, keep, onChange, disabled }: KeptKindsProps) {
  // One chat that allows a kind is enough to offer it. A kept kind that no chat allows has no row,
  // but stays in the list when others are switched, since a switch adds or removes just its own.
  const offered = MUTE_KINDS.filter((kind) => chats.some((chat) => allowsMuteKind(chat, kind)));
  return (
    <>
      <Caption>{t('mute.keep')}</Caption>
      <View style={styles.rows}>
        {offered.map((kind) => (
          <Row
            key={kind}
            title={t(`mute.kind.${kind}`)}
            right={
              <Switch
                value={keep.includes(kind)}
                disabled={disabled}
                onValueChange={(isKept) =>
                  onChange(isKept ? [...keep, kind] : keep.filter((one) => one !== kind))
                }
              />
            }
          />
        ))}
      </View>
    </>
  );
}

/** The rows have side padding of their own. */
const styles = StyleSheet.create({ rows: { marginHorizontal: -16 } });

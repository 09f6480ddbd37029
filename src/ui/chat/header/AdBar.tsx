import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { joinFacts, people } from '@/i18n/format';
import { useAdsInfo } from '@/lib/ads/info';
import { ask } from '@/lib/ask';
import { kvGet, kvKeep } from '@/lib/db';
import { useFeature } from '@/lib/features';
import { mediaUrl } from '@/lib/media';
import type { AdRecord, ChatRecord } from '@/lib/records';
import { openScreen } from '../../common/open-screen';
import { Avatar, CutText, GrowIn, Icon, Pill, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { useInTurn } from '../bars-turn';
import { useIsCramped } from '../use-is-cramped';

/** Who has had it before their eyes for so long has seen it. */
const SEEN_MS = 2_000;

/** The latest answers are kept, so that the room of an advertisement is there when its chat opens again. */
const keptAs = (chatId: string) => `ad:${chatId}`;

/**
 * The advertisement of a chat, fetched once for each visit, and told of when it was seen. `isEligible`: null while that
 * isn't known.
 */
function useAd(
  chatId: string,
  isEligible: boolean | null,
): [ad: AdRecord | null, isStill: boolean] {
  const [answer, setAnswer] = useState<{ ad?: AdRecord | null }>();
  useEffect(() => {
    if (!isEligible) return undefined;
    let isThere = true;
    ask('GET /chats/:id/ad', { id: chatId }).then(
      ({ ad }) => {
        if (!isThere) return;
        kvKeep(keptAs(chatId), ad);
        setAnswer({ ad });
      },
      () => undefined, // nobody misses it
    );
    return () => {
      isThere = false;
      setAnswer(undefined);
    };
  }, [chatId, isEligible]);
  const latest =
    (isEligible !== false && (answer ? answer.ad : kvGet<AdRecord>(keptAs(chatId)))) || null;
  const [last, setLast] = useState(latest);
  if (latest && latest !== last) setLast(latest);
  const [hasRoom, isStill] = useInTurn(latest !== null);

  const seen = hasRoom ? answer?.ad?.id : undefined;
  useEffect(() => {
    if (seen === undefined) return undefined;
    const report = () => ask('POST /ads/:id/view', { id: seen, body: { chat: chatId } });
    const timer = setTimeout(() => void report().catch(() => undefined), SEEN_MS);
    return () => clearTimeout(timer);
  }, [chatId, seen]);
  return [hasRoom ? (latest ?? last) : null, isStill];
}

/** A paid notice of another community, for members of chats that don't cost anything. */
export function AdBar({ chat }: { chat: Pick<ChatRecord, 'id' | 'role' | 'paid'> }) {
  const theme = useTheme();
  const info = useAdsInfo();
  const mayHaveOne = useFeature('ads') && !chat.paid && chat.role === 'member';
  const [ad, isStill] = useAd(chat.id, mayHaveOne && info && info.enabled);
  const [isDismissed, setDismissed] = useState(false);
  const isCramped = useIsCramped();
  if (!ad) return null;

  const { title, body, target } = ad;
  const { member_count: count, format } = target;
  const about = joinFacts([target.title, count != null && people(count, format)]);
  return (
    <GrowIn isStill={isStill} isOpen={!isDismissed && !isCramped}>
      <View style={[styles.bar, { backgroundColor: theme.surface, borderBottomColor: theme.line }]}>
        <Press haptic={false} onPress={() => openScreen('group', target.id)} style={styles.card}>
          <Avatar
            uri={target.avatar_key ? mediaUrl(target.avatar_key) : null}
            name={target.title}
            seed={target.id}
            size={40}
          />
          <View style={styles.texts}>
            <View style={styles.line}>
              <View style={[styles.tag, { backgroundColor: theme.gold }]}>
                <Txt w="bold" size={10} color="#3A2C00">
                  {t('admin.chat.adId')}
                </Txt>
              </View>
              <CutText w="bold" size={14} lines={1} textFlow="content" style={styles.title}>
                {title}
              </CutText>
            </View>
            <CutText size={12.5} dim={2} lines={1} textFlow={body ? 'content' : undefined}>
              {body || about}
            </CutText>
          </View>
          <Pill text={t('explore.openExplore')} />
        </Press>
        <Press
          haptic={false}
          hitSlop={10}
          accessibilityLabel={t('private.supportCloseShort')}
          onPress={() => setDismissed(true)}
          style={styles.close}
        >
          <Icon name="close" size={18} color={theme.ink2} />
        </Press>
      </View>
    </GrowIn>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    paddingEnd: 8,
  },
  card: {
    flex: 1,
    minWidth: 0,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 14,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  tag: { borderRadius: 5, paddingHorizontal: 6 },
  title: { flexShrink: 1, minWidth: 0 },
  close: { width: 36, height: 44, alignItems: 'center', justifyContent: 'center' },
});

import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import type { ChatRecord } from '@/lib/records';
import { Icon, Txt } from '../kit';
import { useTheme } from '../theme';

interface CommunityTitleProps {
  chat: ChatRecord;
  /** Where it goes by another name than its own. */
  title?: string;
  academy?: { name: string };
  /** The header above has no title, so that this is the page's. */
  isOnly?: boolean;
}

/** Below the picture at the top of a community's page: its name, and how many are in it. */
export function CommunityTitle({
  chat,
  title = chatTitle(chat),
  academy,
  isOnly,
}: CommunityTitleProps) {
  const theme = useTheme();
  const count = people(chat.member_count, chat.format);
  return (
    <>
      <View style={styles.name}>
        <Txt
          w="bold"
          size={21}
          center
          accessibilityRole="header"
          aria-level={isOnly ? 1 : 2}
          style={styles.text}
        >
          {title}
        </Txt>
        {(!!chat.official || !!chat.brand?.verified) && (
          <View
            accessible
            accessibilityRole="image"
            accessibilityLabel={t('verify.verifiedAccountIndex')}
          >
            <Icon name="verified" size={20} color={theme.accent} />
          </View>
        )}
      </View>
      <Txt dim={2} center>
        {academy ? `${count} · ${academy.name}` : count}
      </Txt>
    </>
  );
}

const styles = StyleSheet.create({
  name: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 4, maxWidth: '100%' },
  text: { flexShrink: 1 },
});

import { memo } from 'react';
import { View } from 'react-native';
import { clock } from '@/i18n/format';
import { systemMessageText } from '@/i18n/server';
import { Txt } from '../kit';
import { useTheme } from '../theme';
import type { BubbleProps } from './bubble-props';

export type { BubbleProps, QuickReactionsHandle, WindowRect } from './bubble-props';

/** One message of a timeline. */
export const Bubble = memo(function Bubble({ m, mine, showName, isGroup }: BubbleProps) {
  const theme = useTheme();
  if (m.kind === 'system') {
    return <Txt center>{systemMessageText(m.text, m.sender.name)}</Txt>;
  }
  return (
    <View
      style={{
        paddingHorizontal: 8,
        marginTop: showName ? 7 : 2,
        alignItems: mine ? 'flex-end' : 'flex-start',
      }}
    >
      <View
        style={{
          maxWidth: '82%',
          borderRadius: 16,
          paddingHorizontal: 11,
          paddingVertical: 6,
          backgroundColor: mine ? theme.mine : theme.theirs,
        }}
      >
        {showName && isGroup && !mine && <Txt w="bold">{m.sender.name}</Txt>}
        <Txt textFlow="content">{m.text || m.kind}</Txt>
        <Txt size={11} dim={3}>
          {clock(m.created_at)}
        </Txt>
      </View>
    </View>
  );
});

import { memo, type Ref, useEffect } from 'react';
import { View } from 'react-native';
import { countPerfBubbleRender } from '@/lib/perf';
import type { BubbleProps } from './bubble-props';
import { isSupportChat } from './BubbleBox';
import { JumpFlashSlot } from './JumpFlash';
import { SystemLine } from './SystemLine';
import { UserBubble } from './UserBubble';

export type { BubbleProps, QuickReactionsHandle, WindowRect } from './bubble-props';
export { roleLabel } from './role-label';

/** One message of a timeline, of any kind. It is drawn again only when one of its properties changes. */
export const Bubble = memo(function Bubble({ ref, ...props }: BubbleProps & { ref?: Ref<View> }) {
  const { chatId, m, jumpFlash, measurement } = props;
  useEffect(() => {
    if (!measurement) countPerfBubbleRender(chatId, m.id);
  });
  return (
    <View ref={ref} collapsable={false}>
      {m.kind === 'system' ? (
        <SystemLine m={m} support={isSupportChat(chatId)} />
      ) : (
        <UserBubble {...props} />
      )}
      {jumpFlash && m.seq != null && !measurement && <JumpFlashSlot chatId={chatId} seq={m.seq} />}
    </View>
  );
});

/*
 * Chooses how a message is drawn: a system message as a line, any other as a user bubble, with the
 * same ref and jump flash for both.
 */
import { memo, type Ref, useEffect } from 'react';
import { View } from 'react-native';
import { countPerfBubbleRender } from '@/lib/perf';
import { isSupportChat } from '@/lib/private-messages';
import type { BubbleProps } from './bubble-props';
import { JumpFlashSlot } from './JumpFlash';
import { SystemLine } from './SystemLine';
import { UserBubble } from './UserBubble';

export type { BubbleProps, QuickReactionsHandle, WindowRect } from './bubble-props';
export { roleLabel } from './role-label';

/** One message of a timeline, of any kind. Renders again only when a prop changes. */
export const Bubble = memo(function Bubble({ ref, ...props }: BubbleProps & { ref?: Ref<View> }) {
  const { chatId, m, jumpFlash, measurement } = props;
  // Has no dependency list on purpose: it must run after every render to count them. Copies made
  // for measuring aren't counted.
  useEffect(() => {
    if (!measurement) countPerfBubbleRender(chatId, m.id);
  });
  // A message without a `seq` can't flash, but a `seq` of 0 can.
  const flash = jumpFlash && m.seq != null && !measurement && (
    <JumpFlashSlot chatId={chatId} seq={m.seq} />
  );
  if (m.kind !== 'system') return <UserBubble ref={ref} {...props} flash={flash} />;
  // `collapsable` keeps the native view, which the ref needs.
  return (
    <View ref={ref} collapsable={false}>
      <SystemLine m={m} support={isSupportChat(chatId)} />
      {flash}
    </View>
  );
});

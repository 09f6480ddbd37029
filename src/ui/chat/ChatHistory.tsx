import { useState } from 'react';
import { useStore } from '@/lib/store';
import { selectChatWithoutReadProgress } from './chat-record';
import { Conversation } from './Conversation';
import { NoChat } from './NoChat';
import { useBlockedIds } from './use-blocked-ids';
import { useChatEntry } from './use-chat-entry';
import { readSeq } from './use-requested-message';

export interface ChatHistoryProps {
  id: string;
  /** Only this person's messages. */
  sender?: string;
  /** A message to open at, or to go to. */
  seq?: string | number;
  /** Rendered by another screen that is already open. */
  inPlace?: boolean;
}

/** The screen of one chat. `key` resets its state for another chat. */
export const ChatHistory = (props: ChatHistoryProps) => <OpenChat key={props.id} {...props} />;

function OpenChat({ id, seq, sender, inPlace = false }: ChatHistoryProps) {
  const target = readSeq(seq);
  const passed = useChatEntry(id, target, inPlace);
  const blocked = useBlockedIds(passed);
  const [selectChat] = useState(() => selectChatWithoutReadProgress(id));
  const chat = useStore(selectChat);
  const [wasMember, setWasMember] = useState(false);
  if (chat?.role && !wasMember) setWasMember(true);
  return chat?.role ? (
    <Conversation chat={chat} seq={target} blocked={blocked} sender={sender} />
  ) : (
    <NoChat id={id} isTold={!!chat} isStranger={!wasMember && !inPlace} />
  );
}

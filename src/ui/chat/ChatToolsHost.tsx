import { useCode, useCodeAhead } from '../kit';
import type { ChatToolsProps } from './ChatTools';
import type { SupportChange } from './support/support-rules';

/** What is opened above a conversation. "close" and "reopen": what the coach does with a private chat. */
export type ChatTool = 'search' | 'mentions' | 'mentionMenu' | 'people' | 'promo' | SupportChange;

const fetchTools = () => import('./ChatTools');

/** They keep what was typed and found. */
export function ChatToolsHost(props: ChatToolsProps) {
  useCodeAhead(fetchTools);
  const code = useCode(props.open !== null, fetchTools, () => props.onOpen(null));
  return code ? <code.ChatTools {...props} /> : null;
}

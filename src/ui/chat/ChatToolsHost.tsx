import { useCode, useCodeAhead } from '../kit';
import type { ChatToolsProps } from './ChatTools';
import type { SupportChange } from './support/support-rules';

/** Sheets and overlays of a chat. "close" and "reopen" are a coach's actions on a support chat. */
export type ChatTool = 'search' | 'mentions' | 'mentionMenu' | 'people' | 'promo' | SupportChange;

const fetchTools = () => import('./ChatTools');

/** Keeps the closed tools mounted, with the text typed and the results found. */
export function ChatToolsHost(props: ChatToolsProps) {
  useCodeAhead(fetchTools);
  const code = useCode(props.open !== null, fetchTools, () => props.onOpen(null));
  return code ? <code.ChatTools {...props} /> : null;
}

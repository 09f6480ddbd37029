import { useCode } from '../kit';
import type { ChatToolsProps } from './ChatTools';
import type { SupportChange } from './support/support-rules';

/** What is opened above a conversation. "close" and "reopen": what the coach does with a private chat. */
export type ChatTool = 'search' | 'mentions' | 'people' | 'promo' | SupportChange;

const fetchTools = () => import('./ChatTools');

/** For a menu that leads to them: they open at once when they are chosen. */
export const expectTools = (): void => void fetchTools().catch(() => undefined);

/** Their code comes with the first use; from then on they keep what was typed and found. */
export function ChatToolsHost(props: ChatToolsProps) {
  const code = useCode(props.open !== null, fetchTools, props.onClose);
  return code ? <code.ChatTools {...props} /> : null;
}

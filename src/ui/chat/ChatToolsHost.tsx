import { useCode } from '../kit';
import type { ChatToolsProps } from './ChatTools';

/** What a conversation's menus open above it. */
export type ChatTool = 'search' | 'mentions' | 'people' | 'promo';

/** Their code comes with the first use; from then on they keep what was typed and found. */
export function ChatToolsHost(props: ChatToolsProps) {
  const code = useCode(props.open !== null, () => import('./ChatTools'), props.onClose);
  return code ? <code.ChatTools {...props} /> : null;
}

import { useEffect } from 'react';
import { afterPaint } from '@/lib/store/session/after-paint';
import { useCode } from '../kit';
import type { ChatToolsProps } from './ChatTools';
import type { SupportChange } from './support/support-rules';

/** What is opened above a conversation. "close" and "reopen": what the coach does with a private chat. */
export type ChatTool = 'search' | 'mentions' | 'mentionMenu' | 'people' | 'promo' | SupportChange;

const fetchTools = () => import('./ChatTools');

/** The chat has opened by then, and nothing waits for the line. */
const CALM_MS = 1_500;

/** Their code comes after the chat, and before somebody wants them. They keep what was typed and found. */
export function ChatToolsHost(props: ChatToolsProps) {
  useEffect(() => afterPaint(() => void fetchTools().catch(() => undefined), CALM_MS), []);
  const code = useCode(props.open !== null, fetchTools, () => props.onOpen(null));
  return code ? <code.ChatTools {...props} /> : null;
}

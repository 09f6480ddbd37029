/** What a message of a chat offers: its menu, and the quicker ways to react. */
export { type BubblePreview, MenuMessageRow, type OpenMenu } from './MenuMessageRow';
export { MessageMenu, type MessageMenuProps } from './MessageMenu';
export {
  QuickReactionOverlay,
  type QuickReactionOverlayHandle,
  type QuickReactionOverlayProps,
} from './QuickReactionOverlay';
export { MORE_REACTIONS, QUICK_REACTIONS } from './reactions';
export { useMessageActions } from './use-message-actions';

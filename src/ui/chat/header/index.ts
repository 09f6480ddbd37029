export { ChatHeader, type ChatHeaderProps } from './ChatHeader';
export { ChatSubtitle } from './ChatSubtitle';

export { AdBar } from './AdBar';
export { ChatHeader, type ChatHeaderProps } from './ChatHeader';
export { ChatSubtitle } from './ChatSubtitle';
export { useAd } from './use-ad';

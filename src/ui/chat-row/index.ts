export { BrandCaption } from './BrandCaption';
export { ChatListRow, type ChatListRowProps, type ListedChat, listedTitle } from './ChatListRow';

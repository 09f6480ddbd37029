export { BrandCaption } from './BrandCaption';
export { ChatListRow, type ListedChat, listedTitle } from './ChatListRow';

export { ChatListRow } from './ChatListRow';
export { ChatPicture } from './ChatPicture';
export { ChatTarget } from './ChatTarget';
export { type ListedChat, listedTitle } from './listed-chat';

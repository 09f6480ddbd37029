export { Chats as default } from '@/ui/chat-list/Chats';

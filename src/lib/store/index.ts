/** The signed-in session and everything synchronised with the server, as the screens see it. */
export { type SignOutReason, type StoreState, useStore } from './state';
export { useCalmStore } from './calm';
export {
  bootstrap,
  finishDeviceLogin,
  loginWith,
  logout,
  requestOtp,
  selectUnreadChats,
  verifyOtp,
} from './session';
export { refreshMe } from './account';
export { sync, syncIfSoon } from './sync';
export { forgetChat, patchChat } from './chats';
export { chatRowData, projectChatList } from './chat-index';
export { subscribeMessageUpdates } from './message-updates';
export {
  closeChat,
  enterChat,
  jumpOnReturn,
  openChat,
  openChatFromList,
  pendingJump,
  prepareChatOpen,
} from './opening';
export { forgetHistory, openAround, openLatest, reanchorWindow, retryChatWindow } from './window';
export { loadNewer, loadOlder } from './paging';
export { markRead } from './read-receipts';
export { fetchChatMentions, markMentionsRead } from './unread-mentions';
export {
  scheduleText,
  sendFile,
  sendGif,
  sendImage,
  sendLessonRef,
  sendMedia,
  sendText,
  sendUploadedVideo,
} from './send';
export { forwardMessage, postCard } from './post-once';
export { discardPending, retry } from './outbox-run';
export { hasUnsent } from './unsent';
export { takeBackRefused } from './refused-texts';
export { react } from './reacting';
export {
  clearHistory,
  closePoll,
  deleteMessage,
  editMessage,
  pinMessage,
  setHidden,
  signalStatus,
  votePoll,
} from './message-actions';
export { type ChatSettingsPatch, openSaved, saveChatSettings } from './own-chats';
export { setChatPref } from './chat-prefs';
export { hubListeners } from './hub-events';
export { realtimeHold } from './realtime';
export { sendTyping } from './chat-socket';

/** The signed-in session and everything synchronised with the server, as the screens see it. */
export { type SignOutReason, type StoreState, UNKNOWN_FEATURES, useStore } from './state';
export { useCalmStore } from './calm';
export {
  bootstrap,
  finishDeviceLogin,
  loginWith,
  logout,
  requestOtp,
  selectUnreadChats,
  verifyOtp,
} from './session/session';
export { refreshMe } from './session/account';
export { hasSyncFailed, sync, syncIfSoon } from './chats/sync';
export { forgetChat, holdChat, patchChat } from './chats/chats';
export { chatRowData, projectChatList } from './chats/chat-index';
export { subscribeMessageUpdates } from './live/message-updates';
export {
  closeChat,
  enterChat,
  jumpOnReturn,
  openChat,
  openChatFromList,
  pendingJump,
  prepareChatOpen,
} from './window/opening';
export {
  forgetHistory,
  openAround,
  openLatest,
  reanchorWindow,
  retryChatWindow,
} from './window/window';
export { loadNewer, loadOlder } from './window/paging';
export { markRead } from './chats/read-receipts';
export { fetchChatMentions, markMentionsRead } from './chats/unread-mentions';
export {
  scheduleText,
  sendFile,
  sendGif,
  sendImage,
  sendLessonRef,
  sendMedia,
  sendText,
  sendUploadedVideo,
} from './delivery/send';
export { discardPending } from './delivery/discard';
export { retry } from './delivery/outbox-run';
export { hasUnsent } from './delivery/unsent';
export { takeBackRefused } from './delivery/refused-texts';
export { react } from './reacting';
export { editMessage, takeBackEdits } from './editing';
export { removeMember } from './removal';
export {
  clearHistory,
  closePoll,
  deleteMessage,
  pinMessage,
  setHidden,
  signalStatus,
  votePoll,
} from './message-actions';
export { type ChatSettingsPatch, newestChat, openSaved, saveChatSettings } from './chats/own-chats';
export { setChatPref } from './chats/chat-prefs';
export { hubListeners } from './live/hub-events';
export { realtimeHold } from './live/realtime';
export { sendTyping } from './live/chat-socket';

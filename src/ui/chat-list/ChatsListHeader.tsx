/** Begins the whole list of chats: the place of the rows about private requests, which are not built yet. */
export const ChatsListHeader = () => null;

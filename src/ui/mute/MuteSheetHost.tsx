/** Shows the mute sheet for the chats that `useMuteTarget` names. */
export const MuteSheetHost = () => null;

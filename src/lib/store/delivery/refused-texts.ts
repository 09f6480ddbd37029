import type { MessageRecord } from '../../records';

type TakeBack = (message: MessageRecord) => boolean;

const fields = new Map<string, TakeBack>();

/** A chat's field offers to take back texts that the server refuses; it answers whether it had room for this one. */
export function takeBackRefused(chatId: string, takeBack: TakeBack): () => void {
  fields.set(chatId, takeBack);
  return () => {
    if (fields.get(chatId) === takeBack) fields.delete(chatId);
  };
}

export const isTakenBack = (chatId: string, message: MessageRecord): boolean =>
  message.kind === 'text' && !!fields.get(chatId)?.(message);

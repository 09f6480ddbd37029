import type { MessageRecord } from '../../records';

type TakeBack = (message: MessageRecord) => boolean;

const fields = new Map<string, TakeBack>();

/** Registers a chat's field for refused texts. `takeBack` returns whether it had room for one. */
export function takeBackRefused(chatId: string, takeBack: TakeBack): () => void {
  fields.set(chatId, takeBack);
  return () => {
    if (fields.get(chatId) === takeBack) fields.delete(chatId);
  };
}

export const isTakenBack = (chatId: string, message: MessageRecord): boolean =>
  message.kind === 'text' && !!fields.get(chatId)?.(message);

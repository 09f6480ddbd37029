import type { Done } from './calls';

/** What happens to a message that a filter catches. */
export type FilterAction = 'off' | 'mask' | 'hide' | 'block';

export interface MessageFiltersRecord {
  words: string[];
  words_mode: FilterAction;
  phones: FilterAction;
  emails: FilterAction;
  links: FilterAction;
  /** The owner and the admins write what they like. */
  staff_exempt: boolean;
}

export interface FiltersAnswer {
  filters: MessageFiltersRecord;
}

export interface FilterCalls {
  'GET /chats/:id/filters': FiltersAnswer;
  'PUT /chats/:id/filters': Done;
}

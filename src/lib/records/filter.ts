/*
 * Types reading and saving a chat's message filters. The word list shares one action,
 * `words_mode`, while phones, emails and links have an action each.
 */
import type { Done } from './contract';
import type { Need, Needs } from './needs';

/** What happens to a message that a filter catches. */
export type FilterAction = 'off' | 'mask' | 'hide' | 'block';

export interface MessageFiltersRecord {
  words: string[];
  words_mode: FilterAction;
  phones: FilterAction;
  emails: FilterAction;
  links: FilterAction;
  /** Filters don't apply to the owner and the admins. */
  staff_exempt: boolean;
}

export interface FiltersAnswer {
  filters: MessageFiltersRecord;
}

export interface FilterCalls {
  'GET /chats/:id/filters': { answer: FiltersAnswer };
  'PUT /chats/:id/filters': {
    /**
     * Takes the whole record, not just the changed fields, and without the `filters` wrapper that
     * the read has around it. Sending the same record twice asks for the same state.
     */
    body: MessageFiltersRecord;
    answer: Done;
    repeat: 'freely';
  };
}

/** Saved whole. */
const messageFiltersNeeds = {
  words: ['every', 'text'],
  words_mode: 'text',
  phones: 'text',
  emails: 'text',
  links: 'text',
  staff_exempt: 'flag',
} satisfies Need<MessageFiltersRecord>;

const filtersNeeds = { filters: messageFiltersNeeds } satisfies Need<FiltersAnswer>;

export const filterAnswers = {
  'GET /chats/:id/filters': filtersNeeds,
} satisfies Needs<FilterCalls>;

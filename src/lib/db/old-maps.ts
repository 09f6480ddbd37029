/** Earlier builds stored each of these maps as one setting; `keptMap` has one per entry. */

export interface SettingRow {
  k: string;
  v: string;
}

type Entry = [key: string, value: object];

interface OldDraft {
  text: string;
  edit?: object;
  others?: object[];
}

const asTheyWere =
  (name: string) =>
  (id: string, value: object): Entry[] => [[`${name}:${id}`, value]];

/**
 * From the old setting's name to the function that turns one entry of its map into new settings.
 * `scheduling` is regrouped: c1 with the attempts a and b becomes `scheduling:a` and
 * `scheduling:b`, each holding chatId c1.
 */
const FORMS = new Map<string, (id: string, value: object) => Entry[]>([
  ['discards', asTheyWere('discards')],
  ['doubts', asTheyWere('doubts')],
  ['edits', asTheyWere('edits')],
  ['removals', asTheyWere('removals')],
  [
    'scheduling',
    (chatId, attempts) =>
      (attempts as { id: string }[]).map((one) => [`scheduling:${one.id}`, { ...one, chatId }]),
  ],
  [
    'halfTexts',
    (chatId, draft) => {
      // One old draft gives up to two settings; an empty text gives no `halfTexts` entry.
      const { edit, others, ...message } = draft as OldDraft;
      const entries: Entry[] = [];
      if (message.text) entries.push([`halfTexts:${chatId}`, message]);
      if (edit) entries.push([`halfEdits:${chatId}`, { edit, others }]);
      return entries;
    },
  ],
]);

/**
 * Matches the whole key, so a new key such as `edits:5` is not taken for an old map.
 */
export const isOldMap = ({ k }: SettingRow): boolean => FORMS.has(k);

/** A damaged map counts as empty. */
export function entriesOf({ k, v }: SettingRow): SettingRow[] {
  try {
    // A stored `null` gives no entries.
    const entries = Object.entries((JSON.parse(v) ?? {}) as Record<string, object>);
    return entries
      .flatMap(([id, value]) => FORMS.get(k)!(id, value))
      .map(([key, value]) => ({ k: key, v: JSON.stringify(value) }));
  } catch {
    return [];
  }
}

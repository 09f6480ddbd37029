/*
 * Checks the sentences of the audit log and the links from its entries to messages. `entry` builds
 * an event by Ann, and the cases add a target or details, or leave them out to reach the fallback
 * words.
 */
import type { AuditEventRecord } from '@/lib/records';
import { describeEntry, messageOf } from '@/ui/community/log/sentences';

/**
 * The server stores this as the name of a deleted account; the log must show it in its own
 * language.
 */
const DELETED = 'حساب محذوف';

const entry = (kind: string, change: Partial<AuditEventRecord> = {}) =>
  ({ id: '1', at: 0, actor: { name: 'Ann' }, kind, ...change }) as AuditEventRecord;

// Known settings get their labels and unknown ones keep their key. The Arabic name is wrapped in
// direction isolates, so that it can't reorder the English words around it. 'constructor' is
// inherited by plain objects and must still count as an unknown kind.
test.each<[string, AuditEventRecord]>([
  [
    'Ann changed Slow mode and Filters',
    entry('settings', { detail: { slow_mode: 5, filters: 1 } }),
  ],
  ['Ann changed Settings', entry('settings', { detail: {} })],
  ['Ann changed Settings', entry('settings')],
  ['Ann changed new_one', entry('settings', { detail: { new_one: true } })],
  [
    'Ann deleted an item from Deleted account (Message)',
    entry('delete', { target: { name: DELETED }, detail: { seq: 4 } }),
  ],
  ['Ann banned Member from the community', entry('ban')],
  ['Ann deleted their own item (Poll)', entry('delete_own', { detail: { kind: 'poll' } })],
  ['Ann added the emoji “”', entry('emoji_add')],
  ['Deleted account left the community', entry('leave', { actor: { name: DELETED } })],
  [
    '\u2067ليلى\u2069 muted Ann',
    entry('mute', { actor: { name: 'ليلى' }, target: { name: 'Ann' } }),
  ],
  ['Ann: constructor', entry('constructor')],
])('the audit log says "%s"', (text, event) => {
  expect(describeEntry(event).text).toBe(text);
});

test('an audit entry leads to its message, unless that was deleted', () => {
  const detail = { seq: 7 };
  expect(
    ['pin', 'edit', 'delete', 'delete_own'].map((kind) => messageOf(entry(kind, { detail }))),
  ).toEqual([7, 7, undefined, undefined]);
  expect(messageOf(entry('ban'))).toBeUndefined();
});

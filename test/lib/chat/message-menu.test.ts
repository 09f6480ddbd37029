/*
 * Checks the menu of a message from three sides: the actions it offers, where it stands on the
 * screen, and the bar of quick reactions above it. The actions follow from the message, the chat
 * and the rights that `conversationRights` derives, so those tests cover both functions together.
 * The placement tests are plain arithmetic on pixels, without rendering anything.
 */
import type { ChatRecord, MessageRecord, SignalRecord } from '@/lib/records';
import { conversationRights } from '@/ui/chat/conversation-rights';
import { messageMenuRows } from '@/ui/chat/menu/menu-rows';
import {
  fitMessageMenu,
  messageActionPreviewHeight,
  messageActionWidth,
} from '@/ui/chat/menu/placement';
import { everyReaction, firstReactions, placeQuickBar } from '@/ui/chat/menu/quick-bar';
import { aChat, aMessage, aPerson } from '../../records';

const me = aPerson('me');
/**
 * The permissions are listed because the role alone grants none of these actions: an admin without
 * them gets the menu of a member.
 */
const STAFF = { role: 'admin' as const, my_perms: ['pin', 'hide', 'delete'] };
const SAVED = { kind: 'saved' as const, role: 'owner' as const };
const key = 'c/lobby/1.jpg';

/**
 * The rights are derived from the same record that the menu receives, so the two can't contradict
 * each other. Message 9 is pinned unless a case says otherwise.
 */
const rowsOf = (message: Partial<MessageRecord>, chat: Partial<ChatRecord> = {}, pins = [9]) => {
  const record = aChat(chat);
  const context = { chat: record, rights: conversationRights(record, 0), myId: me.id, pins };
  return messageMenuRows(aMessage(message), context);
};
/** The menu's actions in order; "|" is a divider. */
const offered = (...of: Parameters<typeof rowsOf>) =>
  rowsOf(...of)
    .map(({ action, divider }) => (divider ? `| ${action}` : action))
    .join(' ');

describe('a message offers', () => {
  // The user's own open signal with three targets. The cases change its progress, or give it
  // another sender.
  const signal = (fields: Partial<SignalRecord>) => ({
    kind: 'signal' as const,
    text: '',
    sender: me,
    signal: { status: 'open', tps: [1, 2, 3], sl: 5, entry: 6, ...fields } as SignalRecord,
  });
  // The user has already voted, which is what lets an open poll offer to take the vote back; a
  // quiz doesn't offer it.
  const poll = (fields: object) => ({
    kind: 'poll' as const,
    sender: me,
    poll: { closed: false, quiz: false, my_votes: ['a'], ...fields } as never,
  });

  // Each row fixes the order and the divider as well as the choice of actions. A signal at `tp1`
  // no longer offers that target, and with `sl` at 6, equal to `entry`, `sig:be` goes too; with
  // `sl` still at 5 it stays. Only an open signal can be cancelled. An expired picture loses every
  // action that needs its file, and emoji are offered for saving only if one of them, like
  // `cat_p`, isn't the app's own.
  test.each<[string, Partial<MessageRecord>, Partial<ChatRecord>, string]>([
    ['to a member', {}, {}, 'reply copy forward | share profile report'],
    ['to its writer', { sender: me }, {}, 'reply copy forward edit | share delete'],
    ['to the team', {}, STAFF, 'reply copy forward pin | share hide profile report delete'],
    [
      'to a team without rights',
      {},
      { role: 'admin' },
      'reply copy forward | share profile report',
    ],
    ['where only the team writes', {}, { can_post: false }, 'copy forward | share profile report'],
    ['before the server accepted it', { seq: null, sender: me }, {}, 'copy delete'],
    ['among saved messages', {}, SAVED, 'reply copy forward pin | share delete'],
    [
      'with a hidden sender',
      { sender: { ...me, id: 'anon_1', anon: true } },
      {},
      'reply copy forward | share report',
    ],
    ['in a locked chat', {}, { locked_content: true }, 'reply | profile report'],
    ['hidden, to a member', { hidden: true }, {}, 'reply | profile report'],
    ['hidden, to the team', { hidden: true }, STAFF, 'reply pin | reveal profile report delete'],
    ['in private', { private: true }, STAFF, 'reply delete'],
    ['in private, to its writer', { private: true, sender: me }, {}, 'reply edit delete'],
    [
      'with a picture',
      { kind: 'image', text: '', media: { key } },
      STAFF,
      'reply forward pin | save share hide archive profile report delete',
    ],
    [
      'with a picture that is gone',
      { kind: 'image', text: '', media: { key, expired: true } },
      STAFF,
      'reply pin | hide profile report delete',
    ],
    [
      'with custom emoji',
      {
        ents: [
          { o: 0, l: 1, e: 'cat_p' },
          { o: 2, l: 1, e: 's_bull' },
        ],
      },
      {},
      'reply copy forward | share emoji-save profile report',
    ],
    [
      'with the app’s emoji',
      {
        ents: [
          { o: 0, l: 1, e: 's_bull' },
          { o: 0, l: 1, e: '../me' },
        ],
      },
      {},
      'reply copy forward | share profile report',
    ],
    ['that is an ad', { kind: 'promo' }, {}, 'reply | profile report'],
    ['with a poll', poll({}), {}, 'reply copy | share poll-retract poll-close delete'],
    ['with a quiz', poll({ quiz: true }), {}, 'reply copy | share poll-close delete'],
    ['with a poll that is over', poll({ closed: true }), {}, 'reply copy | share delete'],
    [
      'with a signal',
      signal({}),
      {},
      'reply | sig:tp1 sig:tp2 sig:tp3 sig:be sig:sl sig:closed sig:cancelled delete',
    ],
    [
      'with a signal at its first target',
      signal({ status: 'tp1', sl: 6 }),
      {},
      'reply | sig:tp2 sig:tp3 sig:sl sig:closed delete',
    ],
    [
      'with a signal of one target',
      signal({ status: 'tp1', tps: [1] }),
      {},
      'reply | sig:be sig:sl sig:closed delete',
    ],
    ['with a signal that is over', signal({ status: 'sl' }), {}, 'reply delete'],
    [
      'with somebody else’s signal',
      { ...signal({}), sender: aPerson('ann') },
      {},
      'reply | profile report',
    ],
    [
      'with another’s signal that the user may update',
      { ...signal({ can_update: true, status: 'tp3' }), sender: aPerson('ann') },
      {},
      'reply | sig:be sig:sl sig:closed profile report',
    ],
  ])('%s', (_, message, chat, actions) => {
    expect(offered(message, chat)).toBe(actions);
  });

  // The closed chat takes away even the reply, so a message of somebody else has no menu entries
  // at all.
  test('in a closed support chat, only the deletion of one’s own message', () => {
    const support = { status: 'closed', closes_at: 0 } as never;
    expect(offered({}, { support })).toBe('');
    expect(offered({ sender: me, text: '' }, { support })).toBe('delete');
  });

  // The same action is named by its effect: deleting discards a message the server hasn't
  // accepted, is a plain "Delete" among saved messages, and reaches everyone elsewhere for the
  // team.
  test('its actions under clear names', () => {
    const named = (...of: Parameters<typeof rowsOf>) => rowsOf(...of).map(({ title }) => title);
    expect(named({ seq: null, sender: me })).toContain('Discard message');
    expect(named({}, SAVED)).toContain('Delete');
    expect(named({}, STAFF)).toEqual(
      expect.arrayContaining(['Pin', 'Delete for everyone', 'ann’s profile']),
    );
    // Number 9 is in the default list of pins, so the pin action turns round.
    expect(named({ seq: 9 }, STAFF)).toContain('Unpin');
    expect(named({ kind: 'video', media: { key } })).toContain('Save video to gallery');
    expect(named(signal({}))).toContain('Mark target 2 as reached');
  });
});

describe('the menu stands', () => {
  // The free space starts 8 px below the top inset and ends 16 px above the bottom one. The
  // measured height includes the reactions and their gap, 54 px together. Below a message ending
  // at 100, the menu starts at 108 and leaves 766 − 108 − 54 = 604 for the panel. Above a message
  // starting at 700, it ends at 692 and so starts at 692 − 354 = 338.
  const phone = {
    width: 360,
    height: 800,
    insets: { top: 32, bottom: 18, left: 0, right: 0 },
    anchorY: 400,
    reactionHeight: 48,
    reactionGap: 6,
    measuredHeight: 354,
  };
  // The free space lies between 40 and 766.
  test.each([
    ['below a message near the top', { messageBounds: { top: 60, height: 40 } }, 108, 604],
    ['above a message near the bottom', { messageBounds: { top: 700, height: 60 } }, 338, 598],
    [
      'on the larger side when it fits neither',
      { measuredHeight: 700, messageBounds: { top: 300, height: 50 } },
      358,
      354,
    ],
    [
      'above, when that side is larger',
      { measuredHeight: 700, messageBounds: { top: 500, height: 50 } },
      40,
      398,
    ],
    [
      'at the press on a message that fills the screen',
      { messageBounds: { top: 50, height: 700 } },
      326,
      672,
    ],
    ['at the press without a message', {}, 326, 672],
    ['not above the top', { anchorY: 20 }, 40, 672],
    ['not below the bottom', { anchorY: 790 }, 412, 672],
    ['somewhere on a tiny screen', { height: 60 }, 40, 0],
  ])('%s', (_, space, top, maxPanelHeight) => {
    // Without a side that has room, the press decides and the whole free height counts: 766 − 40 −
    // 54 = 672. The start is kept between 40 and 766 − 354 = 412, and on a tiny screen the panel's
    // height stops at 0 instead of going negative.
    expect(fitMessageMenu({ ...phone, ...space })).toEqual({ top, maxPanelHeight, maxWidth: 336 });
  });

  test('no wider than the screen allows', () => {
    // The width grows with the screen up to 280, and the second argument is a hard limit, as the
    // 100 shows.
    expect([
      messageActionWidth(360, 336),
      messageActionWidth(900, 876),
      messageActionWidth(360, 100),
    ]).toEqual([209, 280, 100]);
  });

  // The list is cut through the middle of a row to show that it goes on. Row middles lie at 24,
  // 72, 120, 168 and 216, and the last one within the limit is taken: 168 for 200, 120 for 160.
  // With a limit of 60 only the first middle would fit, so the limit itself is used.
  test.each([
    ['in the middle of the last row in sight', 200, 168],
    ['a row earlier when only 16 px of the last one show', 160, 120],
    ['a row earlier when only 6 px of the last one show', 150, 120],
    ['at the limit when only the first row fits', 60, 60],
  ])('cut %s', (_, limit, height) => {
    const rows = [0, 48, 96, 144, 192].map((top) => ({ top, height: 48 }));
    expect(messageActionPreviewHeight(limit, rows)).toBe(height);
  });
});

describe('the bar of quick reactions', () => {
  // Seven reactions fit into the bar. The button for more appears when some are left over, or when
  // the chat doesn't limit the choice and others exist behind it.
  test.each([
    [['a', 'b'], true, 2, false],
    [['a', 'b'], false, 2, true],
    [['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h'], true, 7, true],
  ])('offers %j (limited: %s)', (reactions, limited, shown, hasMore) => {
    const { keys, hasMore: more } = firstReactions(reactions, limited);
    expect([keys.length, more]).toEqual([shown, hasMore]);
  });

  test('has all reactions behind its button, without duplicates', () => {
    // The set drops duplicates, so equal sizes prove that there are none. Both numbers change when
    // a reaction is added.
    expect(new Set(everyReaction()).size).toBe(41);
    expect(everyReaction()).toHaveLength(41);
  });

  const bubble = { x: 40, y: 300, width: 280, height: 60 };
  // The bar is 48 px high and ends 6 px above the bubble, so it starts at 300 − 54 = 246. Three
  // slots are 134 wide and centred on the bubble: 180 − 67 = 113, kept 8 px from either edge. More
  // rows grow upwards while the lower end stays at 294: 204 + 90 and 141 + 153 both give it. One
  // more row adds 42 px, and 153 is 48 plus two and a half rows.
  test.each([
    ['above its message', {}, { left: 8, top: 246, width: 344 }],
    ['centred, when it is short', { slots: 3 }, { left: 113, top: 246, width: 134 }],
    ['away from the edge', { slots: 3, anchor: { ...bubble, width: 60, x: 8 } }, { left: 8 }],
    [
      'away from the other edge',
      { slots: 3, anchor: { ...bubble, width: 60, x: 292 } },
      { left: 218 },
    ],
    ['below the top of the screen', { anchor: { ...bubble, y: 40 } }, { top: 38 }],
    [
      'higher up with more reactions, with the last row cut',
      { behind: 34 },
      { top: 141, height: 153 },
    ],
    ['one row higher when one more row is enough', { behind: 3 }, { top: 204, height: 90 }],
  ])('stands %s', (_, space, place) => {
    const usual = { anchor: bubble, screenWidth: 360, safeTop: 32, slots: 8, behind: 0 };
    // Only the fields that a row names are compared, so a case about the left edge says nothing of
    // the height.
    expect(placeQuickBar({ ...usual, ...space })).toMatchObject(place);
  });
});

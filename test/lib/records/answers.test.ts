/*
 * Checks the general rules of `readAnswer` on a few calls: null differs from missing, a list
 * survives single bad entries, ids become text, and some calls give no result at all.
 */
import { readAnswer } from '@/lib/records/answers';

test('a required field may be null, but not missing', () => {
  // `link` has no `expires_at` and is dropped from the list; `unlimited` differs in having it as
  // null, which counts as an answer, and is kept.
  const link = { id: 'a', url: 'https://x', state: 'active', uses: 0, max_uses: null };
  const unlimited = { ...link, id: 'b', expires_at: null };
  expect(readAnswer('GET /chats/:id/invites', { invites: [link, unlimited] })).toEqual({
    invites: [unlimited],
  });
  const integration = (answer: object) => readAnswer('GET /chats/:id/course/integration', answer);
  expect(integration({ group: null })).toEqual({ group: null });
  // Saving an empty field would remove the group.
  expect(() => integration({})).toThrow('bad_answer');
});

test('a form that is saved whole is rejected if a field is missing', () => {
  const form = { questions: ['Who are you?'], rules: '', review: true };
  expect(readAnswer('GET /chats/:id/join-form', { form })).toEqual({ form });
  // Takes `rules` out of the form. Above, the same field was empty and accepted, so it is the
  // absence that rejects.
  const { rules: _, ...half } = form;
  expect(() => readAnswer('GET /chats/:id/join-form', { form: half })).toThrow('bad_answer');
});

test('a list keeps its readable entries, and is rejected if it has none of them', () => {
  const blocked = { id: 'u_eve', name: 'Eve', username: 'eve', avatar: null };
  const read = (users: unknown[]) => readAnswer('GET /blocks', { users });
  expect(read([{}, blocked])).toEqual({ users: [blocked] });
  expect(read([])).toEqual({ users: [] });
  // An empty list is a valid answer, but two entries of which none is readable throw. Otherwise a
  // broken answer would look like having blocked nobody.
  expect(() => read([{}, null])).toThrow('bad_answer');
});

test('numeric ids become text everywhere', () => {
  const staff = { nickname: 'Mira', role: 'coach' };
  // The id 0 is falsy but present, so it has to come out as '0' and not count as missing.
  expect(readAnswer('GET /academies/:id/staff', { staff: [{ id: 0, ...staff }] })).toEqual({
    staff: [{ id: '0', ...staff }],
  });
  const keys = [{ id: 7, name: 'Key' }, { id: 'k8', name: 'Key' }, { name: 'Nameless' }];
  const access = { mode: 'open', fallback: 'deny', subscribers: 0, sources: [], community_id: 'c' };
  expect(readAnswer('GET /chats/:id/access', { ...access, keys }).keys).toEqual([
    { id: '7', name: 'Key' },
    { id: 'k8', name: 'Key' },
  ]);
});

test('calls without a result return undefined, whatever the server answers', () => {
  for (const answer of [null, {}, { message: { id: 'm', seq: 1 } }, 'OK'])
    expect(readAnswer('POST /chats/:id/polls', answer)).toBeUndefined();
});

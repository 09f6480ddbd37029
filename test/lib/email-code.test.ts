/*
 * Checks how a six-digit code is read from pasted text and which addresses are accepted. Arabic
 * digits become 123456, while two candidates or a split code among words give null.
 */
import { codeIn, isAddress } from '@/lib/email-code';

test.each([
  ['123456', '123456'],
  [' 123-456\n', '123456'],
  ['1 2 3 4 5 6', '123456'],
  ['رمزك هو ١٢٣٤٥٦.', '123456'],
  ['Code 123456, valid for 10 minutes', '123456'],
  ['123456 or 654321', null],
  ['1234567', null],
  ['Your code is 123 456', null],
  ['', null],
])('the code in %j is %j', (text, code) => {
  expect(codeIn(text)).toBe(code);
});

test('an address needs two characters after its last dot, and no space', () => {
  const typed = ['a@b.co', 'a@b.c', 'a b@c.de', 'a@b@c.de', '@b.co', 'أ@ب.جد'];
  expect(typed.filter(isAddress)).toEqual(['a@b.co', 'أ@ب.جد']);
});

/*
 * Adds an email address to the account by a mailed code, then shows what that has opened.
 * useCourseEmail keeps the result and gives requestCode and verifyCode to the verification hook;
 * CourseEmailForm draws the form until there is a result, and the result from then on. A window
 * can own this state and pass it in, so that it outlives the form, while AddCourseEmail joins the
 * two for simple use.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { becoming } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { isMailedSince } from '@/lib/email-code';
import type { EmailVerifiedAnswer } from '@/lib/records';
import { syncIfSoon } from '@/lib/store';
import { steadyNow } from '@/platform/time';
import { Announced, Button, columns, SafeScrollView, Txt } from '../kit';
import { useEmailVerification, VerificationForm } from '../sign-in/EmailVerification';

export interface AddCourseEmailProps {
  /** The community that the address should open. */
  chatId?: string;
  onDone: () => void;
  /** Called if the address has opened that community. The result isn't shown then. */
  onMember?: () => void;
}

async function requestCode(email: string): Promise<void> {
  // Taken before the request, because isMailedSince judges the error against this moment.
  const begin = steadyNow();
  try {
    await carryOut('POST /me/emails', { body: { email } });
  } catch (error) {
    // If the code was mailed despite the error, the call counts as successful and the user can go
    // on to enter it. Other errors reach the form.
    if (!isMailedSince(begin, error)) throw error;
  }
}

/**
 * Lets verify settle a request by its effect: if the address is on the list, the code was
 * accepted. What it opened isn't known then, so verify reports joined as null.
 */
async function isAdded(email: string): Promise<boolean> {
  const { emails } = await ask('GET /me/emails');
  return emails.some((one) => one.email === email);
}

/** A code works only once, so a repeated call would be refused. */
const verify = (email: string, code: string, chatId?: string): Promise<EmailVerifiedAnswer> =>
  once(
    'POST /me/emails/verify',
    { body: { email, code, chat_id: chatId } },
    becoming(`address ${email}`, async () =>
      (await isAdded(email)) ? { member: false, joined: null } : null,
    ),
  );

export type CourseEmail = ReturnType<typeof useCourseEmail>;

interface CourseEmailOptions extends Omit<AddCourseEmailProps, 'onDone'> {
  /** After closing, a late answer changes nothing. */
  open?: boolean;
}

/** The form's state, for owners of a window that may unmount the form. */
export function useCourseEmail({ chatId, onMember, open = true }: CourseEmailOptions) {
  const [result, setResult] = useState<EmailVerifiedAnswer>();
  // A ref, because verifyCode goes on after its waits and must see the present value, not the one
  // from the render it started in.
  const isOpen = useRef(open);
  useEffect(() => {
    isOpen.current = open;
    // Covers unmounting as well as closing, so a late answer sets no state in either case.
    return () => {
      isOpen.current = false;
    };
  }, [open]);

  const verifyCode = async (email: string, code: string) => {
    const answer = await verify(email, code, chatId);
    // Comes before the check for closing, since the account has changed either way, and before
    // onMember, which may need the new chats.
    await syncIfSoon();
    if (!isOpen.current) return;
    Keyboard.dismiss();
    // Without a chatId or a handler the result is shown even to a new member.
    if (chatId !== undefined && answer.member && onMember) onMember();
    else setResult(answer);
  };
  return { result, verification: useEmailVerification({ requestCode, verifyCode }) };
}

interface CourseEmailFormProps extends Pick<AddCourseEmailProps, 'chatId' | 'onDone'> {
  state: CourseEmail;
}

export function CourseEmailForm({ state, ...rest }: CourseEmailFormProps) {
  if (state.result) return <Result {...rest} result={state.result} />;
  const words = {
    title: t('emailAccounts.add'),
    subtitle: t('emailAccounts.addHelp'),
    addressLabel: t('emailAccounts.addressLabel'),
  };
  return <VerificationForm {...state.verification} words={words} />;
}

/** Adds the address of a registration or a purchase to the account. That opens its communities. */
export const AddCourseEmail = (props: AddCourseEmailProps) => (
  <CourseEmailForm {...props} state={useCourseEmail(props)} />
);

/**
 * The order matters. A null joined comes first, because member says nothing reliable then. Next
 * comes the community that was asked for: if two others opened but not this one, the heading is
 * addedNoGroup, and the count of 2 still appears below it.
 */
function headingOf({ member, joined }: EmailVerifiedAnswer, chatId?: string): TextKey {
  if (joined === null) return 'emailAccounts.addedPending';
  if (chatId !== undefined && !member) return 'emailAccounts.addedNoGroup';
  return joined === 0 ? 'emailAccounts.addedNoNew' : 'emailAccounts.added';
}

interface ResultProps extends Pick<AddCourseEmailProps, 'chatId' | 'onDone'> {
  result: EmailVerifiedAnswer;
}

const Result = ({ result, result: { joined }, chatId, onDone }: ResultProps) => (
  <SafeScrollView contentContainerStyle={[columns.panel, styles.result]}>
    <Announced w="bold" size={19} accessibilityRole="header">
      {t(headingOf(result, chatId))}
    </Announced>
    {joined !== null && joined > 0 && (
      <Txt dim={2}>{t('emailAccounts.joinedCount', { count: joined })}</Txt>
    )}
    <Button title={t('emailAccounts.closeResult')} onPress={onDone} />
  </SafeScrollView>
);

const styles = StyleSheet.create({ result: { gap: 14, padding: 22 } });

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '@/i18n';
import { ApiError, isRefusal } from '@/lib/api-error';
import {
  cleanAddress,
  CODE_LENGTH,
  codeIn,
  isAddress,
  secondsToWait,
  WAIT_S,
} from '@/lib/email-code';
import { errText } from '@/lib/error-texts';
import { readClipboard } from '@/platform/clipboard';
import { haptic } from '@/platform/haptics';
import { useCooldown } from './use-cooldown';

/** For an address that is added to an account. */
const LONGEST_ADDRESS = 200;

export interface EmailCodeOptions {
  /** Asks the server to mail a code. */
  requestCode: (address: string) => Promise<unknown>;
  /** Checks the code and handles its success. */
  verifyCode: (address: string, code: string) => Promise<unknown>;
  /** The form signs in. Otherwise it adds an address to the account. */
  login?: boolean;
  /** The address in the field at first. */
  initialEmail?: string;
  /** Sends a code there at once. */
  isAwaited?: boolean;
  /** Called when a code is refused. */
  onRefused: () => void;
}

type Work = 'send' | 'verify';

export type EmailCode = ReturnType<typeof useEmailCode>;

/** Asks for an address, then for the code that was mailed to it. */
export function useEmailCode(options: EmailCodeOptions) {
  const { requestCode, verifyCode, login, initialEmail = '', isAwaited, onRefused } = options;
  const [address, setAddress] = useState(initialEmail);
  /** The address to which the code was sent. Null while the form asks for one. */
  const [sentTo, setSentTo] = useState<string | null>(null);
  const [digits, setDigits] = useState('');
  const [error, setError] = useState('');
  const [work, setWork] = useState<Work | null>(null);
  const { secondsLeft, start: startCooldown } = useCooldown();

  const isBusy = useRef(false); // a second press may come before the next render
  const isPasting = useRef(false);
  /** The address of the last code, also if the answer was lost. */
  const lastSentTo = useRef<string | null>(null);
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  const begin = (next: Work) => {
    isBusy.current = true;
    setWork(next);
    setError('');
  };
  const end = () => {
    isBusy.current = false;
    setWork(null);
  };

  async function request(typed: string, isResend = false) {
    if (isBusy.current) return;
    const email = cleanAddress(typed);
    if ((!login && email.length > LONGEST_ADDRESS) || !isAddress(email)) {
      setError(t('email.enterAValidEmailAddress'));
      return;
    }
    if (secondsLeft > 0 && (isResend || !login)) return;
    begin('send');
    setDigits('');
    try {
      await requestCode(email);
      lastSentTo.current = email;
      startCooldown(WAIT_S);
      setSentTo(email);
    } catch (failure) {
      if (failure instanceof ApiError && failure.code === 'wait') {
        startCooldown(secondsToWait(failure.detail));
        // A code may already have been sent.
        if (login || isResend || email === lastSentTo.current) setSentTo(email);
      } else {
        if (!isRefusal(failure)) lastSentTo.current = email;
        setError(errText(failure));
      }
    }
    end();
  }

  async function enter(next: string) {
    if (isBusy.current || sentTo === null) return;
    setDigits(next);
    setError('');
    if (next.length < CODE_LENGTH) return;
    begin('verify');
    try {
      await verifyCode(sentTo, next);
      haptic('success');
    } catch (failure) {
      // The user is signed in and the form has gone: a later error isn't about the code.
      if (!isOpen.current) return;
      const isOut = failure instanceof ApiError && failure.code === 'too_many_attempts';
      setDigits('');
      setError(!login && isOut ? t('emailAccounts.otpAttempts') : errText(failure));
      onRefused();
      haptic('error');
    }
    end();
  }

  /** Finds the code in a copied text, and checks it. */
  function enterFrom(text: string) {
    if (isBusy.current) return;
    const code = codeIn(text);
    if (code === null) setError(t('emailAccounts.noClipboardCode'));
    else void enter(code);
  }

  async function paste() {
    if (isBusy.current || isPasting.current) return;
    isPasting.current = true;
    const text = await readClipboard().catch(() => '');
    isPasting.current = false;
    if (isOpen.current) enterFrom(text);
  }

  const requestFirst = useEffectEvent(() => {
    if (isAwaited) void request(initialEmail);
  });
  useEffect(() => queueMicrotask(() => requestFirst()), []);

  return {
    address,
    setAddress,
    sentTo,
    digits,
    error,
    work,
    secondsLeft,
    request: () => void request(address),
    resend: () => void request(sentTo ?? address, true),
    type: (text: string) => (/^\d{0,6}$/.test(text) ? void enter(text) : enterFrom(text)),
    verify: () => void enter(digits),
    paste: () => void paste(),
    /** Fills a code into the empty boxes. The user sends it. */
    fill: (code: string) => {
      if (!isBusy.current) setDigits((held) => held || code);
    },
    changeAddress: () => {
      setSentTo(null);
      setDigits('');
      setError('');
    },
  };
}

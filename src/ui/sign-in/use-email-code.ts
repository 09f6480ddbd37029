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

/** Of an address that is added to an account. */
const LONGEST_ADDRESS = 200;

export interface EmailCodeOptions {
  /** Asks the server to mail a code. */
  requestCode: (address: string) => Promise<unknown>;
  /** Checks the code, and does whatever its success means. */
  verifyCode: (address: string, code: string) => Promise<unknown>;
  /** The form signs in; without this it adds an address to the account. */
  login?: boolean;
  /** Stands in the field from the beginning. */
  initialEmail?: string;
  /** A code goes there at once. */
  isAwaited?: boolean;
  /** A code was refused. */
  onRefused: () => void;
}

type Work = 'send' | 'verify';

export type EmailCode = ReturnType<typeof useEmailCode>;

/** An address, then the code that was mailed to it. */
export function useEmailCode(options: EmailCodeOptions) {
  const { requestCode, verifyCode, login, initialEmail = '', isAwaited, onRefused } = options;
  const [address, setAddress] = useState(initialEmail);
  /** Where the code went; null while the address is being asked for. */
  const [sentTo, setSentTo] = useState<string | null>(null);
  const [digits, setDigits] = useState('');
  const [error, setError] = useState('');
  const [work, setWork] = useState<Work | null>(null);
  const { secondsLeft, start: startCooldown } = useCooldown();

  const isBusy = useRef(false); // a second press in the same instant comes before the next drawing
  const isPasting = useRef(false);
  /** Where a code went last, or may have gone: the answer was lost. */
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
        // A code may be on its way already.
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
      // Signed in, and the form is gone: what failed afterwards is no matter of the code.
      if (!isOpen.current) return;
      const isOut = failure instanceof ApiError && failure.code === 'too_many_attempts';
      setDigits('');
      setError(!login && isOut ? t('emailAccounts.otpAttempts') : errText(failure));
      onRefused();
      haptic('error');
    }
    end();
  }

  /** Takes the code out of a copied text. */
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
    /** Puts a code into the empty boxes, for the user to send. */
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

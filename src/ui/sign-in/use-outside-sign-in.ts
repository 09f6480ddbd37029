/*
 * Runs one sign-in with an outside provider and turns its failure into a toast. The provider
 * selects a function and a general error text from a table; a ref keeps runs from overlapping,
 * while the state tells the buttons which one is running.
 */
import { useEffect, useRef, useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { appleAvailable, signInWithApple, signInWithGoogle } from './outside-sign-in';

type Provider = 'google' | 'apple';

const PROVIDERS: Record<Provider, { signIn: () => Promise<boolean>; failure: TextKey }> = {
  google: {
    signIn: signInWithGoogle,
    failure: 'welcome.couldntSignInWithGoogleTryAgainWelcome',
  },
  apple: { signIn: signInWithApple, failure: 'welcome.couldntSignInWithAppleTryAgainWelcome' },
};

/** Sign-in with Google or Apple, one at a time. */
export function useOutsideSignIn() {
  const [offersApple, setOffersApple] = useState(false);
  useEffect(() => {
    // Apple isn't offered until this answers, nor if it fails.
    appleAvailable().then(setOffersApple, () => undefined);
  }, []);

  const [running, setRunning] = useState<Provider | null>(null);
  // State changes only with the next render, so a second press before that would get through. The
  // ref blocks it at once.
  const isRunning = useRef(false);

  async function signIn(provider: Provider) {
    if (isRunning.current) return;
    isRunning.current = true;
    setRunning(provider);
    const { signIn: ask, failure } = PROVIDERS[provider];
    try {
      // The result is dropped: false means that the user cancelled, which needs no message.
      await ask();
    } catch (error) {
      // A locked device gets the error's own text, any other failure the provider's general one.
      const isLocked = error instanceof ApiError && error.code === 'device_locked';
      toast(isLocked ? errText(error) : t(failure), 'err');
    }
    isRunning.current = false;
    setRunning(null);
  }

  return { offersApple, running, signIn: (provider: Provider) => void signIn(provider) };
}

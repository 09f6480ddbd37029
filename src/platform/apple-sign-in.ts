import type { ReactNode } from 'react';

/** Proves to the server who the user is. Apple tells the name only at the first sign-in. */
export interface AppleIdentity {
  token: string;
  name: string;
}

export interface AppleButtonProps {
  isDark: boolean;
  /** Shown paler while a sign-in runs. */
  isDimmed: boolean;
  onPress: () => void;
}

/** Only Apple's own devices sign in with Apple. */
export const appleAvailable = async (): Promise<boolean> => false;

export const askApple = async (): Promise<AppleIdentity | null> => null;

export const AppleButton = (_props: AppleButtonProps): ReactNode => null;

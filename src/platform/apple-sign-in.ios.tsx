/*
 * Connects the app to Apple's sign-in on iOS: it tells whether sign-in is available, shows the
 * sheet and reduces the result to a token and a name, and draws the button. Nothing is shared
 * between these; a press only calls `onPress`, so the caller starts `askApple`.
 */
import * as Apple from 'expo-apple-authentication';
import type { AppleButtonProps, AppleIdentity } from './apple-sign-in';

export const appleAvailable = (): Promise<boolean> => Apple.isAvailableAsync();

const wasGivenUp = (error: unknown) =>
  error instanceof Error && (error as { code?: unknown }).code === 'ERR_REQUEST_CANCELED';

/** Shows Apple's sheet. Null if the user cancels. */
export async function askApple(): Promise<AppleIdentity | null> {
  const { FULL_NAME, EMAIL } = Apple.AppleAuthenticationScope;
  try {
    const { identityToken, fullName } = await Apple.signInAsync({
      requestedScopes: [FULL_NAME, EMAIL],
    });
    if (!identityToken) return null;
    // Either part may be missing: a given name "Ada" alone gives "Ada", and no name at all gives
    // an empty string.
    const name = [fullName?.givenName, fullName?.familyName].filter(Boolean).join(' ');
    return { token: identityToken, name };
  } catch (error) {
    if (wasGivenUp(error)) return null;
    throw error;
  }
}

/** Drawn by Apple, in the device's language. */
export function AppleButton({ isDark, isDimmed, onPress }: AppleButtonProps) {
  const { WHITE, BLACK } = Apple.AppleAuthenticationButtonStyle;
  return (
    <Apple.AppleAuthenticationButton
      buttonType={Apple.AppleAuthenticationButtonType.CONTINUE}
      buttonStyle={isDark ? WHITE : BLACK}
      cornerRadius={12}
      style={{ height: 52, opacity: isDimmed ? 0.6 : 1 }}
      onPress={onPress}
    />
  );
}

/** Sign-in with an account of another provider. Each function returns false if the user cancels. */
import { loginWith } from '@/lib/store';
import { askApple } from '@/platform/apple-sign-in';
import { askGoogle } from '@/platform/google-sign-in';

export { appleAvailable } from '@/platform/apple-sign-in';

export async function signInWithGoogle(): Promise<boolean> {
  const token = await askGoogle();
  if (token === null) return false;
  await loginWith('/auth/google', { id_token: token });
  return true;
}

export async function signInWithApple(): Promise<boolean> {
  const identity = await askApple();
  if (!identity) return false;
  await loginWith('/auth/apple', { identity_token: identity.token, name: identity.name });
  return true;
}

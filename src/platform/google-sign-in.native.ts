import { Platform } from 'react-native';

const webClientId = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID;
const iosClientId = process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID;

/** A build that Google doesn't know can't sign anybody in. */
export const offersGoogle = !!(Platform.OS === 'ios' ? iosClientId : webClientId);

let isConfigured = false;

/** Lets the user choose a Google account. Answers with a token that proves the choice; null when they gave up. */
export async function askGoogle(): Promise<string | null> {
  // The package looks for its native half as it loads.
  const { GoogleSignin } = await import('@react-native-google-signin/google-signin');
  if (!isConfigured) {
    GoogleSignin.configure({ webClientId, iosClientId });
    isConfigured = true;
  }
  await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
  await GoogleSignin.signOut().catch(() => undefined); // or it would take the last account without asking
  const answer = await GoogleSignin.signIn();
  return answer.type === 'success' ? answer.data.idToken : null;
}

import { Platform } from 'react-native';

const webClientId = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID;
const iosClientId = process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID;

/** Google sign-in needs a client id in the build. */
export const offersGoogle = !!(Platform.OS === 'ios' ? iosClientId : webClientId);

let isConfigured = false;

/** Lets the user choose a Google account. Returns its id token, or null if they cancel. */
export async function askGoogle(): Promise<string | null> {
  // The package looks for its native module as it loads.
  const { GoogleSignin } = await import('@react-native-google-signin/google-signin');
  if (!isConfigured) {
    GoogleSignin.configure({ webClientId, iosClientId });
    isConfigured = true;
  }
  await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true });
  await GoogleSignin.signOut().catch(() => undefined); // otherwise it reuses the last account
  const answer = await GoogleSignin.signIn();
  return answer.type === 'success' ? answer.data.idToken : null;
}

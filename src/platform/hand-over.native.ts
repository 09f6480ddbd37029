import { Linking } from 'react-native';

/** Hands a file's address to the system, as a rule to the browser. */
export async function handOver(url: string, _name: string): Promise<void> {
  await Linking.openURL(url);
}

import { Linking } from 'react-native';

/** Opens a file's address with the system, usually in the browser. */
export async function handOver(url: string, _name: string): Promise<void> {
  await Linking.openURL(url);
}

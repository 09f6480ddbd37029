import { Redirect } from 'expo-router';

/** What has happened to devices stands in the platform's security log. */
export default function AdminDevices() {
  return <Redirect href="/chat/security/__platform__" />;
}

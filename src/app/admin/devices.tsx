import { Redirect } from 'expo-router';

/** The platform's security log shows the events of devices. */
export default function AdminDevices() {
  return <Redirect href="/chat/security/__platform__" />;
}

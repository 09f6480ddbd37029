import { isDesktop } from '@/platform/desktop';
import { DesktopDeviceSignIn } from '@/ui/sign-in/DesktopDeviceSignIn';
import { Welcome } from '@/ui/sign-in/Welcome';

export default isDesktop ? DesktopDeviceSignIn : Welcome;

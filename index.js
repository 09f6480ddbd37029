import '@expo/metro-runtime';
import { routeOfLink } from './src/lib/incoming-links';
import { rewriteAddress } from './src/platform/page';
import { start } from './src/ui/shell/start';

// In builds for tests an address may name a piece of work to run in the app's place.
const task =
  process.env.EXPO_PUBLIC_SHOWROOM === '1'
    ? require('./test/page/tasks').taskInAddress()
    : undefined;

if (task) task();
else {
  start();
  rewriteAddress(routeOfLink);
}

import '@expo/metro-runtime';
import { routeOfLink } from './src/lib/shell/incoming-links';
import { codeLoaded } from './src/platform/code';
import { rewriteAddress } from './src/platform/page';
import { start } from './src/ui/shell/start';

// In test builds, an address with `?task=` runs a task instead of the app.
if (process.env.EXPO_PUBLIC_SHOWROOM === '1' && location.search.startsWith('?task=')) {
  void codeLoaded().then(() => require('./test/page/tasks').runTask());
} else {
  start();
  rewriteAddress(routeOfLink);
}

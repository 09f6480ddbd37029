import type { View } from 'react-native';
import type { Locate } from './bubble-props';

/** Measures where a view is in the window; null if it is gone. */
export function locate(view: View | null, found: Parameters<Locate>[0]): void {
  if (!view) return found(null);
  view.measureInWindow((x, y, width, height) =>
    found(width > 0 && height > 0 ? { x, y, width, height } : null),
  );
}

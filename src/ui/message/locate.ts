import type { View } from 'react-native';
import type { Locate } from './bubble-props';

/** Finds out where in the window a view stands; null when it isn't there any more. */
export function locate(view: View | null, found: Parameters<Locate>[0]): void {
  if (!view) return found(null);
  view.measureInWindow((x, y, width, height) =>
    found(width > 0 && height > 0 ? { x, y, width, height } : null),
  );
}

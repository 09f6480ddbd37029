/**
 * Keeps the focus in a window while that is the topmost one. Once the window is on its way out ("inert") the focus may
 * go where it wants; when it went nowhere it returns to what had it before, or to the title of that screen: what a
 * dialog asked about may be gone.
 */
import { useEffect, useRef, useState } from 'react';
import View from 'react-native-web/dist/exports/View';

const FOCUSABLE = 'a[href], button, input, textarea, select, [tabindex]:not([tabindex="-1"])';

const isWithin = (room) => room.contains(document.activeElement);

function enter(room, fromEnd) {
  const places = [...room.querySelectorAll(FOCUSABLE)];
  if (fromEnd) places.reverse();
  for (const place of places) {
    place.focus();
    if (isWithin(room)) return; // a group may have handed it on to another of its own
  }
}

function comeBack(opener, screen) {
  if (opener?.isConnected) return opener.focus();
  const title = screen?.querySelector('h1');
  if (!title) return;
  title.tabIndex = -1;
  title.style.outline = 'none';
  title.focus({ preventScroll: true });
}

export default function ModalFocusTrap({ active, children }) {
  const window = useRef(null);
  const before = useRef(null);
  const [opener] = useState(() => document.activeElement);
  const [screen] = useState(() => opener?.closest('main, [role="main"]'));

  useEffect(() => {
    if (!active) return undefined;
    const room = window.current;
    const keep = () => {
      // It may go together with the screen below it, and the focus before this hears of that.
      if (room.isConnected && !isWithin(room)) {
        enter(room, document.activeElement === before.current);
      }
    };
    keep();
    document.addEventListener('focusin', keep);
    return () => document.removeEventListener('focusin', keep);
  }, [active]);

  useEffect(
    () => () => {
      if (document.activeElement === document.body) comeBack(opener, screen);
    },
    [opener, screen],
  );

  return (
    <>
      <div ref={before} tabIndex={0} style={{ outline: 'none' }} />
      <View ref={window}>{children}</View>
      <div tabIndex={0} style={{ outline: 'none' }} />
    </>
  );
}

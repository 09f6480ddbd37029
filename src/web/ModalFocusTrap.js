/**
 * Keeps the focus inside the topmost window. A closing window ("inert") lets it go. If nothing else
 * has taken the focus by the end, it returns to the element that had it before or, if that is gone,
 * to the screen's title.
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
    if (isWithin(room)) return; // a group may have passed it on to another of its elements
  }
  if (room.querySelector('[inert]')) return; // the window is closing
  const dialog = room.querySelector('[aria-modal]');
  if (!dialog) return;
  dialog.tabIndex = -1; // its content is still loading
  dialog.style.outline = 'none';
  dialog.focus({ preventScroll: true });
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
      // If the window is removed with the screen below it, the focus moves before this effect ends.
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

/**
 * In a right-to-left page, the browser counts sideways scrolling from the right, in negative
 * numbers; phones count from the left edge.
 */
import { forwardRef, useCallback, useMemo, useRef } from 'react';
import Original from 'react-native-web/dist/exports/ScrollView/ScrollViewBase';
import I18nManager from './I18nManager';

const room = (node) =>
  getComputedStyle(node).direction === 'rtl' ? node.scrollWidth - node.clientWidth : 0;

const FromLeft = forwardRef(function ScrollViewBase({ onScroll, ...props }, ref) {
  const node = useRef(null);
  const setNode = useCallback(
    (next) => {
      node.current = next;
      if (next && !Object.hasOwn(next, 'scroll')) {
        next.scroll = (to) =>
          Element.prototype.scroll.call(next, { ...to, left: (to.left ?? 0) - room(next) });
      }
      if (typeof ref === 'function') ref(next);
      else if (ref) ref.current = next;
    },
    [ref],
  );
  const report = useMemo(
    () =>
      onScroll &&
      ((event) => {
        if (!node.current) return; // the last event is delayed: the list may be gone
        const contentOffset = {
          x: node.current.scrollLeft + room(node.current),
          y: node.current.scrollTop,
        };
        onScroll({ ...event, nativeEvent: { ...event.nativeEvent, contentOffset } });
      }),
    [onScroll],
  );
  return <Original {...props} onScroll={report} ref={setNode} />;
});

export default I18nManager.isRTL ? FromLeft : Original;

/**
 * Makes input fields behave as on phones: `left` and `right` alignment stay physical in a
 * right-to-left layout, and multiline fields are as high as their text.
 */
import { forwardRef, useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Original from 'react-native-web/dist/exports/TextInput';
import I18nManager from './I18nManager'; // by path: files in this folder get the original modules

/** The name that it has on phones. */
Original.State.currentlyFocusedInput = () => Original.State.currentlyFocusedField();

/** Measures a copy: shrinking the field itself would scroll the list above it. */
function fitToText(field) {
  const twin = field.cloneNode();
  twin.value = field.value;
  Object.assign(twin.style, {
    position: 'absolute',
    visibility: 'hidden',
    width: `${field.offsetWidth}px`,
    height: 0,
  });
  field.parentNode.append(twin);
  const borders = field.offsetHeight - field.clientHeight;
  const height = twin.scrollHeight + borders;
  twin.remove();
  field.style.height = `${height}px`;
}

/** For browsers that don't know `field-sizing`. */
const Measured = forwardRef(function TextInput(props, ref) {
  const { multiline, rows, numberOfLines } = props;
  const field = useRef(null);
  useImperativeHandle(ref, () => field.current);
  useLayoutEffect(() => {
    if (multiline) fitToText(field.current);
  });
  useEffect(() => {
    if (!multiline) return undefined;
    const { current } = field;
    const fit = () => fitToText(current);
    const width = new ResizeObserver(fit);
    width.observe(current);
    current.addEventListener('input', fit);
    return () => {
      width.disconnect();
      current.removeEventListener('input', fit);
    };
  }, [multiline]);
  return <Original {...props} ref={field} rows={rows ?? numberOfLines ?? 1} />;
});

const Fitting = CSS.supports('field-sizing', 'content') ? Original : Measured;

const Physical = forwardRef(function TextInput({ style, ...props }, ref) {
  const textAlign = { left: 'right', right: 'left' }[StyleSheet.flatten(style)?.textAlign];
  return <Fitting {...props} ref={ref} style={textAlign ? [style, { textAlign }] : style} />;
});
Measured.State = Original.State; // not Object.assign: it would bring back the original's render
Physical.State = Original.State;

export default I18nManager.isRTL ? Physical : Fitting;

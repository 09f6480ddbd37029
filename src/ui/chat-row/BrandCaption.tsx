/*
 * Shows a title with a second name beside it if the measured width of both fits, and otherwise the
 * title alone. An invisible copy of the pair gives the width needed, and the visible box gives the
 * room. A change of the window's width remounts everything through the key, which starts the
 * measuring anew.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { widthNow } from '../kit/screen/width-now';
import { ListTitle } from '../kit/text/ListTitle';
import { Txt } from '../kit/text/Txt';

interface BrandCaptionProps {
  name: string;
  title: string;
  lines: number;
}

/** A chat's title, followed by the company's name if both fit. */
export const BrandCaption = (props: BrandCaptionProps) => (
  <Measured key={useWindowDimensions().width} {...props} />
);

/** On a covered screen, all widths are 0: the last measured ones stay valid. */
function Measured({ name, title, lines }: BrandCaptionProps) {
  // In both states, 0 means not measured yet.
  const [room, setRoom] = useState(0);
  const [needed, setNeeded] = useState(0);
  const box = useRef<View>(null);
  const probe = useRef<View>(null);
  // Measured before the first paint, so that the marks beside the title don't jump.
  useLayoutEffect(() => {
    // The probe lies in a parent 10,000 wide, so the pair takes its natural width there, without
    // being cut.
    const whole = widthNow(probe);
    if (whole === 0) return;
    setRoom(widthNow(box));
    // Rounded up with 1 to spare, so that the pair isn't cut by a fraction: 143.2 becomes 145,
    // which fits from a room of 144 on.
    setNeeded(Math.ceil(whole) + 1);
  }, []);
  const pair = (
    <>
      <Txt w="bold" size={16} numberOfLines={1} style={styles.title}>
        {title}
      </Txt>
      <Txt size={11} dim={3} numberOfLines={1} style={styles.name}>
        {name}
      </Txt>
    </>
  );
  // The measured width is rounded to the device's pixels.
  const fits = needed > 0 && needed <= room + 1;
  // Until both widths are known, the box grows, so that its own width is the room available.
  // Afterwards it takes the pair's width or shrinks to the title.
  const isMeasured = needed > 0 && room > 0;
  return (
    <View
      ref={box}
      style={[styles.caption, fits ? { width: needed } : !isMeasured && styles.grows]}
      onLayout={({ nativeEvent: { layout } }) => {
        if (layout.width > 0) setRoom(layout.width);
      }}
    >
      {fits ? (
        <View style={styles.pair}>{pair}</View>
      ) : (
        <ListTitle w="bold" size={16} numberOfLines={lines}>
          {title}
        </ListTitle>
      )}
      {needed === 0 && (
        <View aria-hidden style={styles.probe}>
          <View
            ref={probe}
            style={styles.pair}
            onLayout={({ nativeEvent: { layout } }) => {
              // Serves when the layout effect measured 0. Once `needed` is set, the probe is no
              // longer rendered.
              if (layout.width > 0) setNeeded(Math.ceil(layout.width) + 1);
            }}
          >
            {pair}
          </View>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  caption: { flexShrink: 1, minWidth: 0, overflow: 'hidden' },
  grows: { flexGrow: 1 },
  pair: { flexDirection: 'row', alignItems: 'baseline', gap: 5 },
  title: { flexShrink: 1, paddingHorizontal: 0 },
  name: { paddingHorizontal: 0 },
  probe: {
    position: 'absolute',
    width: 10_000,
    flexDirection: 'row',
    opacity: 0,
    pointerEvents: 'none',
  },
});

/*
 * Draws a vector mark in the theme's colours; the strokes only look cut out because they have the
 * colour `bg`, so it needs that background behind it.
 */
import { Path, Svg } from 'react-native-svg';
import { useTheme } from '../kit/look/theme';

/**
 * The 546 units of the view box shrink to this, which makes the 60-unit strokes about 7 wide.
 */
const SIZE = 64;

/** The speech bubble of the app's icon, with its letter cut out. */
export function BrandMark() {
  const { accent, bg } = useTheme();
  return (
    <Svg width={SIZE} height={SIZE} viewBox="240 267 546 546" fill="none" aria-hidden>
      <Path
        d="M362 267h301a120 120 0 0 1 120 120v190a120 120 0 0 1-120 120H432L323 811V691a120 120 0 0 1-80-114V387a120 120 0 0 1 119-120Z"
        fill={accent}
      />
      <Path
        d="M427 362v240M603 367 455 487M505 470l103 127"
        stroke={bg}
        strokeWidth={60}
        strokeLinecap="round"
      />
    </Svg>
  );
}

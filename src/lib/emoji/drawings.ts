/** The built-in emoji: each is an SVG document on a 64×64 grid. */

/** A vertical gradient; `fill` refers to it by name. */
const shade = (name: string, top: string, bottom: string) =>
  `<linearGradient id="${name}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`;

/**
 * Joins the parts without escaping, so they must be finished markup. The shapes are painted in
 * array order, later ones on top. The ids `a` and `b` recur from drawing to drawing and are unique
 * only within one document.
 */
const drawing = (shades: string[], shapes: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><defs>${shades.join('')}</defs>${shapes.join('')}</svg>`;

/**
 * The wick is painted first and runs from y 3 to 61. The body covers it from 12 to 52, so 9 units
 * stay visible at each end.
 */
const candle = (wick: string, top: string, bottom: string, chevron: string) =>
  drawing(
    [shade('a', top, bottom)],
    [
      `<rect x="29.5" y="3" width="5" height="58" rx="2.5" fill="${wick}"/>`,
      '<rect x="14" y="12" width="36" height="40" rx="8" fill="url(#a)"/>',
      `<path d="${chevron}" fill="none" stroke="#fff" stroke-width="5.5" stroke-linecap="round" stroke-linejoin="round"/>`,
    ],
  );

/**
 * SVG's y axis points down: the chevron goes from (23,37) up to (32,27) and back down to (41,37),
 * so it points up.
 */
export const bull = candle('#178A49', '#4FDB8A', '#1FA65A', 'M23 37l9-10 9 10');
export const bear = candle('#B3261E', '#FF7A6B', '#DB3A2F', 'M23 27l9 10 9-10');

/**
 * Drawn upright, then turned 45° clockwise about the centre, which moves the nose to the upper
 * right. Edit the paths in their upright position. Flame and fins come before the hull, which
 * hides their inner edges: the flame starts at y 46, the hull ends at 47.
 */
export const rocket = drawing(
  [shade('a', '#FFFFFF', '#CBD7E6'), shade('b', '#FFC93C', '#F4511E')],
  [
    '<g transform="rotate(45 32 32)">',
    '<path d="M25 46h14c0 8-3.5 12.5-7 17-3.5-4.5-7-9-7-17z" fill="url(#b)"/>',
    '<path d="M21 28L10 40v13l11-6zM43 28l11 12v13l-11-6z" fill="#E5483B"/>',
    '<path d="M32 1c9 7 13 17 13 28 0 7-1.5 13-4 18H23c-2.5-5-4-11-4-18C19 18 23 8 32 1z" fill="url(#a)"/>',
    '<path d="M32 1c5 3.9 8.5 8.7 10.6 14H21.4C23.5 9.7 27 4.9 32 1z" fill="#E5483B"/>',
    '<circle cx="32" cy="27" r="7" fill="#35506B"/><circle cx="32" cy="27" r="4.6" fill="#6EC6FF"/>',
    '</g>',
  ],
);

/**
 * The rings must go from large to small, as each covers the middle of the one before. Their shared
 * centre (29,35) lies off the grid's centre, which leaves room for the arrow at the upper right.
 */
export const target = drawing(
  [shade('a', '#FF6B5E', '#D93025')],
  [
    '<circle cx="29" cy="35" r="26" fill="url(#a)"/><circle cx="29" cy="35" r="18.5" fill="#fff"/>',
    '<circle cx="29" cy="35" r="11.5" fill="url(#a)"/><circle cx="29" cy="35" r="4.5" fill="#fff"/>',
    '<path d="M29 35L52 12" stroke="#2F3E4E" stroke-width="4" stroke-linecap="round"/>',
    '<path d="M46 18V9l8-7v8h8l-7 8z" fill="#3B9BEF"/>',
  ],
);

/**
 * The outline spans 4 to 60, and half of its stroke adds one unit on each side.
 */
export const stop = drawing(
  [shade('a', '#FF6659', '#C62828')],
  [
    '<path d="M21.5 4h21L60 21.5v21L42.5 60h-21L4 42.5v-21z" fill="url(#a)" stroke="#A31D1D" stroke-width="2" stroke-linejoin="round"/>',
    '<rect x="14" y="26.5" width="36" height="11" rx="3.5" fill="#fff"/>',
  ],
);

/**
 * Both flames end at (32,61), so the inner one, painted second, stands on the same base.
 */
export const fire = drawing(
  [shade('a', '#FF9A3D', '#EE3E1F'), shade('b', '#FFF07A', '#FFB52E')],
  [
    '<path d="M34 2c1 11 18 18 18 37 0 13-9 22-20 22S12 52 12 39c0-9 4-15 8-20 1 5 3 7 6 8 0-9 2-18 8-25z" fill="url(#a)"/>',
    '<path d="M33 30c1 7 9 10 9 19 0 7-4.5 12-10 12s-10-5-10-12c0-5 2.5-8 5-11 .5 2.5 1.5 3.5 3 4 0-5 1-8 3-12z" fill="url(#b)"/>',
  ],
);

/**
 * The translucent facets lighten or darken the one gradient below. They share the corners (20,26),
 * (44,26) and (32,58), so move a corner in all paths that use it.
 */
export const diamond = drawing(
  [shade('a', '#5CC8FF', '#1976D2')],
  [
    '<path d="M16 9h32l13 17-29 32L3 26z" fill="url(#a)"/>',
    '<path d="M32 9l12 17H20z" fill="#fff" fill-opacity=".62"/>',
    '<path d="M16 9h16L20 26zM48 9l13 17H44z" fill="#fff" fill-opacity=".32"/>',
    '<path d="M20 26h24L32 58z" fill="#fff" fill-opacity=".2"/>',
    '<path d="M44 26h17L32 58z" fill="#0B3E8A" fill-opacity=".22"/>',
  ],
);

/**
 * The band, from y 14 to 21, hides the seam at y 18 where neck and sack meet.
 */
export const bag = drawing(
  [shade('a', '#5FCB7B', '#218A48'), shade('b', '#FFE082', '#F2A71B')],
  [
    '<path d="M20 4c4 2.5 8-.5 12-.5S40 6.5 44 4l-5 14H25z" fill="#37A45C"/>',
    '<path d="M25 18h14c11 8 18 19 18 29 0 9-7 14-25 14S7 56 7 47c0-10 7-21 18-29z" fill="url(#a)"/>',
    '<rect x="20" y="14" width="24" height="7" rx="3.5" fill="url(#b)"/>',
    '<path d="M39 34.5c-1-2.7-3.7-4-7-4-4.2 0-7 2-7 5 0 7 14.5 3.5 14.5 10.5 0 3.2-3 5.2-7.5 5.2-3.8 0-6.7-1.6-7.5-4.5M32 26.5v29" fill="none" stroke="#fff" stroke-width="3.8" stroke-linecap="round"/>',
  ],
);

/**
 * The body overlaps the clapper by one unit and hides the knob's lower half. The red badge comes
 * last, and its white stroke sets it apart from the bell.
 */
export const bell = drawing(
  [shade('a', '#FFDD55', '#F5A60A')],
  [
    '<path d="M23 51h18a9 9 0 0 1-18 0z" fill="#C97B06"/>',
    '<circle cx="32" cy="8" r="4.5" fill="#E8960A"/>',
    '<path d="M32 8c-11 0-18 8-18 18v11l-6.5 9.5C6 49 7 52 10 52h44c3 0 4-3 2.5-5.5L50 37V26C50 16 43 8 32 8z" fill="url(#a)"/>',
    '<circle cx="49" cy="14" r="10" fill="#E53935" stroke="#fff" stroke-width="2.5"/>',
  ],
);

/**
 * The band covers the crown's lower edge at y 50, and the balls cover its three tips.
 */
export const crown = drawing(
  [shade('a', '#FFE168', '#F2A413')],
  [
    '<path d="M7 20l13 11L32 11l12 20 13-11-5 30H12z" fill="url(#a)" stroke="#E0930C" stroke-width="1.5" stroke-linejoin="round"/>',
    '<rect x="11" y="47" width="42" height="9" rx="3.5" fill="#DB8B0B"/>',
    '<circle cx="7" cy="18" r="4.5" fill="#F6B427"/><circle cx="57" cy="18" r="4.5" fill="#F6B427"/><circle cx="32" cy="9" r="5" fill="#F6B427"/>',
    '<path d="M32 32l5.5 6.5L32 45l-5.5-6.5z" fill="#E53935"/>',
    '<circle cx="19" cy="40" r="3.2" fill="#2F86E0"/><circle cx="45" cy="40" r="3.2" fill="#2F86E0"/>',
  ],
);

/** Stores React Native's three layout settings for the page. Changes apply from the next load. */
const KEY = 'layout-direction';
const read = () => {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '{}') ?? {};
  } catch {
    return {};
  }
};
const write = (change) => localStorage.setItem(KEY, JSON.stringify({ ...read(), ...change }));
const saved = read();
const constants = { isRTL: !!saved.force, doLeftAndRightSwapInRTL: saved.swap !== false };
document.documentElement.dir = constants.isRTL ? 'rtl' : 'ltr';

export default {
  ...constants,
  getConstants: () => constants,
  allowRTL: (allow) => write({ allow }),
  forceRTL: (force) => write({ force }),
  swapLeftAndRightInRTL: (swap) => write({ swap }),
};

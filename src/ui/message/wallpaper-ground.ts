/** What the wallpaper looks like from afar, until its picture is there. */
export const ground = {
  light: { backgroundColor: '#d6e5e4' },
  dark: { backgroundColor: '#14202b' },
};

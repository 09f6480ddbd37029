/** The wallpaper's average colour, shown until its picture is loaded. */
export const ground = {
  light: { backgroundColor: '#d6e5e4' },
  dark: { backgroundColor: '#14202b' },
};

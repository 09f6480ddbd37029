import { createContext } from 'react';

/** Set around what is drawn for a moment only: its pictures would be loaded, and fade in, twice. */
export const PicturesWait = createContext(false);

import { createContext } from 'react';

/** Set around content that is soon replaced: its pictures would load, and fade in, twice. */
export const PicturesWait = createContext(false);

/** The page's head is fixed in index.html: screens don't change it. */
import { Fragment } from 'react';

export const Head = Object.assign(() => null, { Provider: Fragment });

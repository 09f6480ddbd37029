/** The page's head stands in its index.html: no screen writes into it. */
import { Fragment } from 'react';

export const Head = Object.assign(() => null, { Provider: Fragment });

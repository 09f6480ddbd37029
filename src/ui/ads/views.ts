import type { Dollars } from '@/lib/currency';

/** How many views a budget pays for; 0 while that is unknown. */
export const viewsFor = (budget: Dollars, perThousand: Dollars): number =>
  budget > 0 && perThousand > 0 ? Math.floor((budget / perThousand) * 1000) : 0;

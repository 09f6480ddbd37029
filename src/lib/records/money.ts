declare const unit: unique symbol;

/** A number that knows what it counts, so that a hundredth is never taken for the whole. */
type Amount<Unit> = number & { readonly [unit]: Unit };

/** US dollars: the wallet, prices, budgets, and every amount that the app sends. */
export type Dollars = Amount<'dollars'>;
/** Hundredths of a dollar: earnings, payouts, paid memberships and what staff see of them, as the server tells them. */
export type Cents = Amount<'cents'>;
/** Millionths of a dollar: the costs of storage that end in `_micro`. */
export type Micros = Amount<'micros'>;

// What the server sends has its unit already. These are for amounts that begin or are reckoned here.
export const dollars = (amount: number) => amount as Dollars;
export const cents = (amount: number) => amount as Cents;
export const micros = (amount: number) => amount as Micros;

/** Rounded to whole cents. */
export const toCents = (amount: Dollars): Cents => cents(Math.round(amount * 100));
export const toDollars = (amount: Cents): Dollars => dollars(amount / 100);

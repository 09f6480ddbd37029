declare const unit: unique symbol;

/** A number with its unit, so that cents are never taken for dollars. */
type Amount<Unit> = number & { readonly [unit]: Unit };

/** US dollars: the wallet, prices, budgets, and every amount that the app sends. */
export type Dollars = Amount<'dollars'>;
/** Hundredths of a dollar: the server's amounts for earnings, payouts and paid memberships. */
export type Cents = Amount<'cents'>;
/** Millionths of a dollar: the costs of storage that end in `_micro`. */
export type Micros = Amount<'micros'>;

// For amounts that are entered or computed here. Those from the server are typed already.
export const dollars = (amount: number) => amount as Dollars;
export const cents = (amount: number) => amount as Cents;
export const micros = (amount: number) => amount as Micros;

/** Rounded to whole cents. */
export const toCents = (amount: Dollars): Cents => cents(Math.round(amount * 100));
export const toDollars = (amount: Cents): Dollars => dollars(amount / 100);

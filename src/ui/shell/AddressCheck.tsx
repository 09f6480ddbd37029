import type { ReactElement } from 'react';
import { NotFound } from './NotFound';

/** The parameters by which screens look things up. */
const IDS = ['id', 'lid', 'chat', 'chatId'];

/** Nothing has the id "constructor": but every object has something of that name, which a look-up would find. */
const isInEveryObject = (id: unknown): boolean => typeof id === 'string' && id in {};

interface AddressCheckProps {
  route: { params?: object };
  children: ReactElement;
}

/** Around each screen: it is drawn only where its address can lead somewhere. */
export function AddressCheck({ route, children }: AddressCheckProps) {
  const params: Record<string, unknown> = { ...route.params };
  return IDS.some((name) => isInEveryObject(params[name])) ? <NotFound /> : children;
}

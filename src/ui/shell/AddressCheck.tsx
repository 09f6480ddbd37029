import type { ReactElement } from 'react';
import { NotFound } from './NotFound';

/** The route parameters that screens use as keys. */
const IDS = ['id', 'lid', 'chat', 'chatId'];

/** No record has the id "constructor", but every object has a property of that name. */
const isInEveryObject = (id: unknown): boolean => typeof id === 'string' && id in {};

interface AddressCheckProps {
  route: { params?: object };
  children: ReactElement;
}

/** Wraps each screen: shows "not found" if an id in its address can't exist. */
export function AddressCheck({ route, children }: AddressCheckProps) {
  const params: Record<string, unknown> = { ...route.params };
  return IDS.some((name) => isInEveryObject(params[name])) ? <NotFound /> : children;
}

import { kvGet, kvSet } from '../../db';
import type { StoreState } from '../state';

type Switches = Pick<StoreState, 'features' | 'device_controls' | 'has_earnings'>;

/** Stored, so that the next start shows the right rows and screens at once. */
export const keepSwitches = ({ features, device_controls, has_earnings }: Switches): void =>
  kvSet('switches', { features, device_controls, has_earnings });

export const keptSwitches = (): Partial<Switches> => kvGet<Switches>('switches') ?? {};

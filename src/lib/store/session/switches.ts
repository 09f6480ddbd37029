import { kvGet, kvSet } from '../../db';
import type { StoreState } from '../state';

type Switches = Pick<StoreState, 'features' | 'device_controls' | 'has_earnings'>;

/** Kept on the device: the next start knows at once which rows and screens there are. */
export const keepSwitches = ({ features, device_controls, has_earnings }: Switches): void =>
  kvSet('switches', { features, device_controls, has_earnings });

export const keptSwitches = (): Partial<Switches> => kvGet<Switches>('switches') ?? {};

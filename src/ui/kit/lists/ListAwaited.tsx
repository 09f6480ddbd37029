import { errText } from '@/lib/error-texts';
import type { Loaded } from '../loading/use-load';
import { Waiting } from '../screen/Waiting';
import { Failure } from './Failure';

interface ListAwaitedProps {
  loaded: Loaded<unknown>;
  retry: () => void;
}

/** Shown in place of a short list while it loads, or after that failed. */
export const ListAwaited = ({ loaded, retry }: ListAwaitedProps) =>
  loaded.kind === 'failed' ? <Failure reason={errText(loaded.error)} retry={retry} /> : <Waiting />;

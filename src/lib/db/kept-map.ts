import { tellSetting } from '@/platform/tab-news';
import { sameJson } from '../same-json';
import { followSetting, kvDelete, kvGet, kvKeys, kvSet } from './settings';

type Follower<Value> = (id: string, value: Value | null, was?: Value) => void;

/**
 * A map stored on the device. Each entry is a setting of its own, so that tabs changing different
 * entries at the same time don't overwrite each other.
 */
export function keptMap<Value extends object>(name: string) {
  const prefix = `${name}:`;
  const idOf = (key: string) => key.slice(prefix.length);
  const get = (id: string) => kvGet<Value>(prefix + id);
  return {
    get,
    all: (): [id: string, value: Value][] =>
      kvKeys(prefix).flatMap((key) => {
        const value = kvGet<Value>(key);
        return value ? [[idOf(key), value]] : [];
      }),
    put(id: string, value: Value): void {
      kvSet(prefix + id, value);
      tellSetting(prefix + id, value);
    },
    /** `was`: the value known to this tab. A newer one from another tab stays. */
    forget(id: string, was = get(id)): void {
      if (!was) return;
      if (sameJson(get(id), was)) kvDelete(prefix + id);
      tellSetting(prefix + id, null, was);
    },
    /** Reports changes made in other tabs. `was` is the deleted value. */
    follow: (follower: Follower<Value>): void =>
      followSetting(prefix, (value, key, was) =>
        follower(idOf(key), value as Value | null, was as Value | undefined),
      ),
  };
}

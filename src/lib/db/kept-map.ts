import { tellSetting } from '@/platform/sqlite-tabs';
import { sameJson } from '../same-json';
import { followSetting, kvDelete, kvGet, kvKeys, kvSet } from './settings';

type Follower<Value> = (id: string, value: Value | null, was?: Value) => void;

/**
 * A map that outlives the app. Each entry is a setting of its own, so that tabs which change different ones at the same
 * moment don't overwrite each other.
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
    /** `was`: what this tab has put there. If another tab has put something else since, that stays. */
    forget(id: string, was = get(id)): void {
      if (!was) return;
      if (sameJson(get(id), was)) kvDelete(prefix + id);
      tellSetting(prefix + id, null, was);
    },
    /** Tells of changes in other tabs. `was`: what has been forgotten there. */
    follow: (follower: Follower<Value>): void =>
      followSetting(prefix, (value, key, was) =>
        follower(idOf(key), value as Value | null, was as Value | undefined),
      ),
  };
}

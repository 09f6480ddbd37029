import { type PrefsRecord, setPrefs, usePrefs } from '@/lib/prefs';
import { Row, Switch } from '../kit';

type SwitchedPref = {
  [Name in keyof PrefsRecord]: PrefsRecord[Name] extends boolean ? Name : never;
}[keyof PrefsRecord];

/** A row with a switch for a setting of this device. */
export function PrefSwitch({ pref, ...row }: { pref: SwitchedPref; title: string; sub?: string }) {
  const value = usePrefs((prefs) => prefs[pref]);
  return (
    <Row
      {...row}
      right={<Switch value={value} onValueChange={(isOn) => setPrefs({ [pref]: isOn })} />}
    />
  );
}

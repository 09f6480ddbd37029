import { t } from '@/i18n';
import type { VerifyProviderRecord } from '@/lib/records';
import { Caption, ChipChoice, Txt } from '../kit';
import { instructionFor, placeLabel } from './platforms';

/** The place with this key. If the platform lacks it, its first one. */
export const chosenPlace = ({ locations }: VerifyProviderRecord, key: string) =>
  locations.find((place) => place.key === key) ?? locations[0];

interface PlaceChooserProps {
  platform: VerifyProviderRecord;
  value: string;
  onChange: (key: string) => void;
}

/** Chooses where to put the code, and says what to do there. */
export function PlaceChooser({ platform, value, onChange }: PlaceChooserProps) {
  const { locations } = platform;
  const place = chosenPlace(platform, value);
  const title = t('verify.whereDoYouWantToPutTheProvider');
  return (
    <>
      {locations.length > 1 && (
        <>
          <Caption>{title}</Caption>
          <ChipChoice
            label={title}
            options={locations.map((one) => [one.key, placeLabel(one)] as const)}
            value={place?.key ?? null}
            onChange={onChange}
          />
        </>
      )}
      <Txt dim={2} textFlow="content">
        {instructionFor(platform, place)}
      </Txt>
    </>
  );
}

/*
 * Shows and saves the settings for verifying accounts on one platform, existing or new.
 * ProviderEdit picks the starting values: BLANK for the id "new", otherwise what loadPlatform
 * finds in the server's list. PlatformForm keeps the user's edits apart from those values and lays
 * them on top for display. Saving an existing platform loads its settings once more and puts the
 * same edits on that fresh copy, so the edits must stay a partial record. A new platform passes
 * demandFree before its id is first sent.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { verificationLocationCopy, verificationProviderName } from '@/i18n/verification';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { usePlatformStaff } from '@/lib/features';
import type { PlatformSettings } from '@/lib/records';
import { ConsolePage } from '../../common/ConsolePage';
import {
  Button,
  Caption,
  Chip,
  ChipChoice,
  columns,
  goBack,
  SafeKeyboardScrollView,
  ScreenAwaited,
  useFormSaving,
  useLoad,
} from '../../kit';
import { Field } from './Field';
import { loadPlatforms, METHODS } from './platforms';

/** Null and missing values are shown as blank, and sent back unchanged until they are edited. */
type HeldSettings = { [Key in keyof PlatformSettings]?: PlatformSettings[Key] | null };

/**
 * Serves as the start of a new platform, as the fallback behind null or missing values, and as a
 * marker: ProviderEdit compares with this very object to see that the server didn't list the
 * platform. A copy of it would break that comparison.
 */
const BLANK: PlatformSettings = {
  name: '',
  method: 'manual',
  extractor: '',
  target_kind: 'text',
  target_label: '',
  target_hint: '',
  target_pattern: '',
  url_template: '',
  inbox: '',
  metric_label: '',
  steps: '',
  locations: [],
  available: [],
};

/** The platform's current settings, or `otherwise` if the server doesn't list it. */
async function loadPlatform(id: string, otherwise: HeldSettings): Promise<HeldSettings> {
  const { providers } = await loadPlatforms();
  return providers.find((platform) => platform.id === id) ?? otherwise;
}

/**
 * Drops null entries, since a spread null would hide the blank value beneath it. From { name: 'A',
 * inbox: null } the name is kept, so the form shows 'A' and an empty inbox instead of null.
 */
const told = (held: HeldSettings): Partial<PlatformSettings> =>
  Object.fromEntries(Object.entries(held).filter(([, value]) => value !== null));

/** How accounts on a platform are verified. The id "new" creates a platform. */
export function ProviderEdit({ id }: { id: string }) {
  const isNew = id === 'new';
  // The key is null for a new platform, which has nothing to load, and for a user who isn't
  // platform staff.
  const { loaded, reload } = useLoad(
    usePlatformStaff() && !isNew ? id : null,
    () => loadPlatform(id, BLANK),
    { stays: true },
  );
  const held = isNew ? BLANK : loaded.kind === 'ready' ? loaded.value : undefined;
  // Blank until the settings are there, and also when the id wasn't in the server's list.
  const name = held && held !== BLANK ? verificationProviderName(id, held.name ?? undefined) : '';
  return (
    <ConsolePage title={isNew ? t('admin.provider.newPlatformId') : name}>
      {held ? (
        <PlatformForm id={isNew ? undefined : id} held={held} />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </ConsolePage>
  );
}

/** Throws if the id exists: the server would replace that platform. */
async function demandFree(id: string) {
  const { providers } = await loadPlatforms();
  // The list is compared with the id as given, so the caller has to trim and lowercase it first.
  if (providers.some((platform) => platform.id === id)) throw new ApiError(409, 'provider_exists');
}

interface PlatformFormProps {
  /** The id of an existing platform. A new one gets its id in the form. */
  id: string | undefined;
  /**
   * May contain nulls. They are stripped by told for display, but must stay in what is sent.
   */
  held: HeldSettings;
}

/**
 * Inputs come and go with the method, but what was typed in them stays in the edits: an inbox
 * entered for dm_code is still sent after a change to manual. The save button is enabled once the
 * name isn't blank and, for a new platform, an id is typed.
 */
function PlatformForm({ id, held }: PlatformFormProps) {
  // Holds just the changed fields. An emptied field is kept as '', which overwrites the server's
  // value, while a missing key leaves that value alone.
  const [edited, setEdited] = useState<Partial<PlatformSettings>>({});
  const [typedId, setTypedId] = useState('');
  const [isSaving, sendForm] = useFormSaving(edited, typedId);
  /** The id already sent for the new platform. It may exist since, if that answer was lost. */
  const sentAs = useRef<string>(undefined);
  // Later spreads win: edits over held values, held values over blanks. This is for display and
  // isn't the request's body, because it would turn untouched nulls into blanks.
  const platform = { ...BLANK, ...told(held), ...edited };
  const edit = (part: Partial<PlatformSettings>) => setEdited((before) => ({ ...before, ...part }));
  // The method may be one that METHODS lacks. Then no chip is chosen, and saving keeps it unless
  // another is picked.
  const { method, locations, available } = platform;
  // " TikTok " becomes "tiktok". The check and the request both use this form.
  const newId = typedId.trim().toLowerCase();

  const save = () =>
    sendForm(
      async () => {
        // A second press with the same id skips the check. If the first request did create
        // "tiktok" but its answer was lost, the check would find the user's own platform and
        // refuse it. Another id is checked afresh.
        if (id === undefined && sentAs.current !== newId) {
          await demandFree(newId);
          // Set after the check and before the request: if the check throws, the next press checks
          // again, and if the request fails, the next press goes straight to sending.
          sentAs.current = newId;
        }
        // Loading and merging belong inside this function, so that a repeated run would start from
        // the settings as they are then.
        await insist(async () => {
          // Loads it again to keep changes by others, also in fields that this form lacks.
          const latest = id === undefined ? held : await loadPlatform(id, held);
          // If someone else changed the steps while this user changed the name, both changes
          // survive. For a field that both changed, this user's value wins. If the platform is no
          // longer listed, latest is the held copy rather than blanks.
          const body = { ...latest, ...edited };
          await ask('PUT /admin/verify/providers/:id', { id: id ?? newId, body });
        });
      },
      () => goBack(),
    );

  // The names are limited to settings that hold text, as the value goes straight into an input.
  // Props in `more` are spread last, so they override the shared ones.
  const field = (
    name: 'name' | 'inbox' | 'target_label' | 'target_hint' | 'metric_label' | 'steps',
    label: string,
    more?: Partial<Parameters<typeof Field>[0]>,
  ) => (
    <Field
      label={label}
      value={platform[name]}
      onChangeText={(text) => edit({ [name]: text })}
      {...more}
    />
  );
  // Takes a chosen key out, or adds it at the end: from ['a', 'b'], pressing a gives ['b'], and
  // pressing it again gives ['b', 'a']. Chosen keys that have no chip are kept.
  const togglePlace = (key: string) =>
    edit({
      locations: locations.includes(key)
        ? locations.filter((other) => other !== key)
        : [...locations, key],
    });

  return (
    <SafeKeyboardScrollView>
      <View style={[columns.text, styles.form]}>
        {id === undefined && (
          <Field
            ltr
            label={t('admin.provider.platformIdInEnglishId')}
            placeholder="tiktok"
            value={typedId}
            onChangeText={setTypedId}
          />
        )}
        {field('name', t('admin.provider.nameId'))}
        <Caption>{t('admin.provider.verificationMethodId')}</Caption>
        <ChipChoice
          label={t('admin.provider.verificationMethodId')}
          options={METHODS.map(([one, text]) => [one, t(text)] as const)}
          value={METHODS.find(([one]) => one === method)?.[0] ?? null}
          onChange={(one) => edit({ method: one })}
        />
        {method === 'bio_code' && available.length > 0 && (
          <>
            <Caption>{t('admin.provider.whereTheCodeCanAppearId')}</Caption>
            <View style={styles.chips}>
              {available.map(({ key, label }) => (
                <Chip
                  key={key}
                  isOneOfMany
                  isOn={locations.includes(key)}
                  onPress={() => togglePlace(key)}
                >
                  {verificationLocationCopy(key, 'label', label)}
                </Chip>
              ))}
            </View>
          </>
        )}
        {(method === 'dm_code' || method === 'bio_code') &&
          field(
            'inbox',
            t(
              method === 'dm_code'
                ? 'admin.provider.ourAccountThatReceivesTheMessageId'
                : 'admin.provider.ourMessagingAccountOptionalId',
            ),
            { ltr: true, placeholder: 'kelvor' },
          )}
        {method !== 'dm_code' && (
          <>
            {field('target_label', t('admin.provider.userFacingFieldLabelId'))}
            {field('target_hint', t('admin.provider.exampleShownInFieldId'), { ltr: true })}
          </>
        )}
        {field('metric_label', t('admin.provider.metricLabelFollowersSubscribersMembersId'))}
        {field('steps', t('admin.provider.instructionsShownToUsersId'), {
          multiline: true,
          maxLength: 5_000,
          style: styles.steps,
        })}
        <Button
          title={t('academy.manage.saveId')}
          loading={isSaving}
          disabled={platform.name.trim() === '' || (id === undefined && newId === '')}
          onPress={save}
          style={styles.save}
        />
      </View>
    </SafeKeyboardScrollView>
  );
}

const styles = StyleSheet.create({
  form: { padding: 16, paddingTop: 2, gap: 8 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  steps: { minHeight: 92, textAlignVertical: 'top' },
  save: { marginTop: 20 },
});

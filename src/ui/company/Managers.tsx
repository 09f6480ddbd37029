/*
 * Lists a company's managers and, if the billing record permits it, lets the user remove them or
 * add one by username. Additions and removals go through the change function of the parent, which
 * runs one at a time and then loads the billing again. The list itself is therefore never edited
 * here: it follows the record.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import { addBrandManager, removeBrandManager } from '@/lib/brand-api';
import type { BrandBillingRecord, BrandManagerRecord } from '@/lib/records';
import { Button, FocusArea, LabelledInput, Section, Txt } from '../kit';
import { Note } from './Note';
import type { ShownChange } from './use-shown-change';

interface ManagersProps {
  companyId: string;
  billing: BrandBillingRecord;
  /** The name of the change that is being saved. */
  running: string | null;
  change: ShownChange;
}

/**
 * Names the running addition. It shares one set of names with the ids of managers and chats and
 * with 'company', so it must differ from them, or the wrong button would show progress.
 */
const ADDING = 'new manager';

/** The company's managers. Only its owner can change them. */
export function Managers({ companyId, billing, running, change }: ManagersProps) {
  // Without this right, the rows get no button and the form for adding is left out.
  const { managers, can_edit_managers: canEdit } = billing;
  const [username, setUsername] = useState('');
  const isBusy = running !== null;
  // A username of spaces alone counts as empty. The trimmed text serves this test only: add sends
  // what was typed.
  const canAdd = !isBusy && username.trim() !== '';
  // Reached from the button, which canAdd disables, and from the keyboard's done key, which has no
  // handler while canAdd is false.
  const add = () =>
    change(ADDING, async () => {
      // Clearing comes second, so a refused username stays in the field to be corrected. An
      // accepted one disappears before the new list has loaded.
      await addBrandManager(companyId, username);
      setUsername('');
    });
  return (
    <FocusArea isList>
      <Section ofWords title={t('brand.managers')}>
        {managers.length === 0 && <Note>{t('brand.noManagers')}</Note>}
        {managers.map((manager) => (
          <ManagerRow
            key={manager.id}
            manager={manager}
            isRemoving={running === manager.id}
            disabled={isBusy}
            onRemove={
              canEdit
                ? () => change(manager.id, () => removeBrandManager(companyId, manager.id))
                : undefined
            }
          />
        ))}
        {canEdit && (
          <View style={styles.adding}>
            <LabelledInput
              ltr
              code
              label={t('brand.managerUsername')}
              maxLength={64}
              value={username}
              onChangeText={setUsername}
              editable={!isBusy}
              returnKeyType="done"
              onSubmitEditing={canAdd ? add : undefined}
            />
            <Button
              small
              title={t('brand.addManager')}
              disabled={!canAdd}
              loading={running === ADDING}
              onPress={add}
            />
          </View>
        )}
      </Section>
    </FocusArea>
  );
}

interface ManagerRowProps {
  manager: BrandManagerRecord;
  /**
   * True for the one row whose removal is running, while disabled applies to the rows together
   * during any change.
   */
  isRemoving: boolean;
  disabled: boolean;
  onRemove?: () => void;
}

function ManagerRow({ manager, isRemoving, disabled, onRemove }: ManagerRowProps) {
  const name = localizeDisplayName(manager.name);
  const remove = t('brand.removeManager');
  return (
    <View style={styles.manager}>
      <View style={styles.names}>
        <Txt size={16}>{name}</Txt>
        {!!manager.username && (
          <Txt size={13} dim={3}>
            {isolateLtr(`@${manager.username}`)}
          </Txt>
        )}
      </View>
      {onRemove && (
        <Button
          small
          kind="secondary"
          title={remove}
          accessibilityLabel={commaList([remove, name])}
          disabled={disabled}
          loading={isRemoving}
          onPress={onRemove}
        />
      )}
    </View>
  );
}

/**
 * The basis of 150 in names decides when the button wraps: it moves down once it no longer fits
 * beside that width and the gap of 8.
 */
const styles = StyleSheet.create({
  adding: { gap: 8, padding: 16 },
  /** With large text, the button wraps below the name. */
  manager: {
    minHeight: 56,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  names: { flexGrow: 1, flexShrink: 1, flexBasis: 150, minWidth: 0 },
});

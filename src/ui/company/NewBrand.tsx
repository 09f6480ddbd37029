/*
 * Collects the words and photo of a new company in one form object and gives it to
 * useBrandCreation, which saves it and reports progress and faults. Saving has two steps, the
 * company first and then its photo. If the second fails, the screen stays, with the words locked
 * and the button now offering to save again.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import {
  isBrandHandle,
  isBrandName,
  LONGEST_ABOUT,
  LONGEST_HANDLE,
  LONGEST_NAME,
} from '@/lib/brand-api';
import { errText } from '@/lib/error-texts';
import {
  Announced,
  Button,
  Header,
  LabelledInput,
  SafeKeyboardScrollView,
  Screen,
  Txt,
  typedHandle,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { BrandPhoto } from './BrandPhoto';
import { type BrandForm, useBrandCreation } from './use-brand-creation';

/**
 * Can be shared between forms, because edit copies the state and never changes this object.
 */
const EMPTY: BrandForm = { name: '', handle: '', about: '', photo: null };

/** The form that creates a company. */
export function NewBrand() {
  const theme = useTheme();
  const [form, setForm] = useState(EMPTY);
  // Merges into the latest state, not the one of the render that made the callback, so a photo
  // that arrives late does not undo newer typing.
  const edit = (part: Partial<BrandForm>) => setForm((old) => ({ ...old, ...part }));
  // A photo can also fail while it is being picked, before any save, so setFault is needed here to
  // show that error in the same place.
  const { isCreated, isBusy, fault, setFault, save } = useBrandCreation(form);
  const { name, handle, about, photo } = form;
  // The words are sent only when the company is created, so they lock from then on. The photo is
  // locked just while busy, so another can be picked for the next try.
  const isFixed = isBusy || isCreated;
  return (
    <Screen>
      <Header title={t('brand.create')} />
      <SafeKeyboardScrollView contentContainerStyle={styles.form}>
        <BrandPhoto
          uri={photo}
          name={name}
          disabled={isBusy}
          onPick={(picked) => edit({ photo: picked })}
          onFail={(error) => setFault(errText(error))}
        />
        <LabelledInput
          label={t('brand.name')}
          value={name}
          maxLength={LONGEST_NAME}
          editable={!isFixed}
          onChangeText={(text) => edit({ name: text })}
        />
        <LabelledInput
          ltr
          code
          label={t('brand.handle')}
          value={handle}
          maxLength={LONGEST_HANDLE}
          editable={!isFixed}
          onChangeText={(text) => edit({ handle: typedHandle(text) })}
        />
        <Txt size={13} dim={3} style={styles.help}>
          {t('brand.handleHelp')}
        </Txt>
        <LabelledInput
          multiline
          label={t('brand.about')}
          value={about}
          maxLength={LONGEST_ABOUT}
          editable={!isFixed}
          onChangeText={(text) => edit({ about: text })}
          style={styles.about}
        />
        <Announced color={theme.danger}>{fault}</Announced>
        <Button
          title={t(isCreated ? 'academy.manage.saveId' : 'brand.create')}
          disabled={!isBrandHandle(handle) || !isBrandName(name)}
          loading={isBusy}
          onPress={save}
        />
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12, padding: 16 },
  /** Nearer to the field that it belongs to. */
  help: { marginTop: -6 },
  about: { minHeight: 96, textAlignVertical: 'top' },
});

import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { pickBrandPhoto } from '@/lib/brand-api';
import { Avatar, Button, type Visit, useOncePerVisit } from '../kit';

interface BrandPhotoProps {
  /** A new photo that isn't saved yet, or the company's own. */
  uri: string | null;
  name: string;
  seed?: string;
  disabled: boolean;
  onPick: (photo: string) => void;
  onFail: (error: unknown) => void;
}

/** A company's photo in a form, with a button to replace it. */
export function BrandPhoto({ uri, name, seed, disabled, onPick, onFail }: BrandPhotoProps) {
  const begin = useOncePerVisit<'pick'>();
  const pick = async (isHere: Visit) => {
    try {
      const photo = await pickBrandPhoto();
      if (photo !== null) onPick(photo);
    } catch (error) {
      if (isHere()) onFail(error);
    }
  };
  return (
    <View style={styles.photo}>
      <Avatar uri={uri} name={name.trim() || '?'} seed={seed} size={82} />
      <Button
        small
        kind="secondary"
        icon="camera"
        title={t('brand.changePhoto')}
        disabled={disabled}
        onPress={() => begin('pick', pick)}
      />
    </View>
  );
}

const styles = StyleSheet.create({ photo: { alignItems: 'center', gap: 10 } });

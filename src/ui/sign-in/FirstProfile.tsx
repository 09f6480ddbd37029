/*
 * Collects a new user's name and username and saves them together. `useFirstProfile` holds both
 * values, the answer about the username, the error and the saving state; this component just binds
 * them to the fields. The submit key leads from the name to the username, and from there to the
 * same `save` that the button calls.
 */
import { useRef } from 'react';
import { StyleSheet, type TextInput } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import {
  Announced,
  Button,
  Input,
  NameNote,
  SafeKeyboardScrollView,
  Screen,
  Txt,
  usePageTitle,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { Appear } from './Appear';
import { form } from './layout';
import { useFirstProfile } from './use-first-profile';
import { useFocusedField } from './use-focused-field';
import { LONGEST_USERNAME } from './username';

/**
 * The input enforces this itself: further characters are not accepted, so no error text is needed.
 */
const LONGEST_NAME = 40;

/** Asks new users for their name and username. */
export function FirstProfile() {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  // Once `hasUsername` is true, the username is still shown but can't be edited, which leaves the
  // name to fill in.
  const profile = useFirstProfile();
  const nameField = useFocusedField();
  const title = t('profile.introduceYourself');
  usePageTitle(title);
  // Needed just to move the focus on from the name. `blurOnSubmit={false}` on that field keeps the
  // keyboard from closing and opening again on the way.
  const usernameField = useRef<TextInput>(null);
  return (
    <Screen>
      <SafeKeyboardScrollView
        bottomOffset={20}
        contentContainerStyle={[styles.content, { paddingTop: top + 30 }]}
      >
        <Appear style={form}>
          <Txt w="bold" size={26} accessibilityRole="header" aria-level={1}>
            {title}
          </Txt>
          <Txt dim={2}>{t('profile.yourNameAppearsInGroupsAndPeopleProfile')}</Txt>
          <Input
            ref={nameField}
            value={profile.name}
            onChangeText={profile.setName}
            onSubmitEditing={() => usernameField.current?.focus()}
            blurOnSubmit={false}
            returnKeyType="next"
            placeholder={t('profile.yourNameProfile')}
            maxLength={LONGEST_NAME}
          />
          <Input
            ref={usernameField}
            code
            ltr
            value={profile.username}
            onChangeText={profile.setUsername}
            onSubmitEditing={profile.save}
            placeholder={t('settings.username')}
            editable={!profile.hasUsername}
            maxLength={LONGEST_USERNAME}
          />
          <NameNote rules={t('profile.usernameRules')} answer={profile.answer} />
          <Announced color={theme.danger}>{profile.error}</Announced>
          <Button
            title={t('profile.getStartedProfile')}
            onPress={profile.save}
            disabled={!profile.canSave}
            loading={profile.isSaving}
          />
        </Appear>
      </SafeKeyboardScrollView>
    </Screen>
  );
}

/**
 * The screen adds its own `paddingTop`, which wins over this value at the top: an inset of 44
 * gives 74 there, and 22 on the other sides.
 */
const styles = StyleSheet.create({ content: { padding: 22 } });

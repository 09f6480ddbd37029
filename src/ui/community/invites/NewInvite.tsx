/*
 * Draws the sheet in which an invite link is set up. It keeps no state of its own: the fields show
 * values from `form` and report a change through `onEdit` as a patch with just that field, which
 * the owner merges. The helpers of the form decide when it is complete and when a typed limit
 * counts, so the button and the fields follow the same rules as the request.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import {
  Button,
  Caption,
  ChipChoice,
  Input,
  LabelledInput,
  Row,
  Sheet,
  SheetTitle,
  Switch,
} from '../../kit';
import {
  type InviteForm,
  isComplete,
  usesChoices,
  validityChoices,
  wantsCustomUses,
} from './new-invite';

interface NewInviteProps {
  open: boolean;
  form: InviteForm;
  /**
   * Only the button shows this; the fields stay editable while the link is being created.
   */
  isCreating: boolean;
  onEdit: (change: Partial<InviteForm>) => void;
  onClose: () => void;
  onCreate: () => void;
}

/**
 * In characters as typed, spaces at the ends included; these are trimmed only for the request.
 */
const LONGEST_LABEL = 60;

/** Creates an invite link: for whom it is, how often and how long it can be used. */
export function NewInvite({ open, form, isCreating, onEdit, onClose, onCreate }: NewInviteProps) {
  const uses = t('chat.invites.numberOfTimesTheLinkCanBeId');
  const expiration = t('chat.invites.expirationId');
  // An email address overrules the limit. The chips are dimmed but keep their choice, and the
  // field for a custom number disappears while its digits stay in the form: "custom" with 25 and
  // an address sends a limit of 1, and clearing the address brings back 25. That field keeps only
  // the digits 0 to 9, and while it is empty or 0 the button is disabled.
  return (
    <Sheet
      open={open}
      onClose={onClose}
      keyboardAware
      accessibilityLabel={t('chat.invites.newLinkId')}
      bodyStyle={styles.body}
      footer={
        <Button
          title={t('chat.invites.createLinkId')}
          disabled={!isComplete(form)}
          loading={isCreating}
          onPress={onCreate}
        />
      }
    >
      <SheetTitle>{t('chat.invites.newLinkId')}</SheetTitle>
      <Input
        placeholder={t('chat.invites.linkNameOptionalId')}
        maxLength={LONGEST_LABEL}
        value={form.label}
        onChangeText={(label) => onEdit({ label })}
      />
      <Caption>{uses}</Caption>
      <View style={form.email.trim() !== '' && styles.overruled}>
        <ChipChoice
          label={uses}
          options={usesChoices()}
          value={form.uses}
          onChange={(chosen) => onEdit({ uses: chosen })}
        />
      </View>
      {wantsCustomUses(form) && (
        <Input
          ltr
          keyboardType="number-pad"
          placeholder={t('chat.invites.numberId')}
          value={form.customUses}
          onChangeText={(text) => onEdit({ customUses: text.replace(/\D/g, '') })}
        />
      )}
      <Caption>{expiration}</Caption>
      <ChipChoice
        label={expiration}
        options={validityChoices()}
        value={form.validity}
        onChange={(validity) => onEdit({ validity })}
      />
      <LabelledInput
        ltr
        label={t('chat.invites.emailAddressOfASpecificPersonOptionalId')}
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        value={form.email}
        onChangeText={(email) => onEdit({ email })}
      />
      <View style={styles.row}>
        <Row
          title={t('chat.invites.requireAdminApprovalId')}
          right={
            <Switch
              value={form.needsApproval}
              onValueChange={(needsApproval) => onEdit({ needsApproval })}
            />
          }
        />
      </View>
    </Sheet>
  );
}

/**
 * The negative margin of `row` cancels the sheet's side padding of 16, so the row reaches both
 * edges.
 */
const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingVertical: 8 },
  overruled: { opacity: 0.45 },
  row: { marginHorizontal: -16 },
});

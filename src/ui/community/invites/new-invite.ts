/** The form for a new invite link, and its request. */
import { t } from '@/i18n';

/** How many people may join. '' means no limit, "custom" the typed number. */
export type UsesChoice = '1' | '3' | '5' | '7' | '10' | '100' | '1000' | '' | 'custom';

export interface InviteForm {
  label: string;
  uses: UsesChoice;
  customUses: string;
  /** In seconds; 0 means no end. */
  validity: number;
  /** The only person who can use the link. */
  email: string;
  needsApproval: boolean;
}

export const FIRST_FORM: InviteForm = {
  label: '',
  uses: '1',
  customUses: '',
  validity: 604_800,
  email: '',
  needsApproval: false,
};

const NUMBERS = ['3', '5', '7', '10', '100', '1000'] as const;

export const usesChoices = (): [UsesChoice, string][] => [
  ['1', t('admin.oneTimeMoney')],
  ...NUMBERS.map((n): [UsesChoice, string] => [n, n]),
  ['', t('chat.invites.unlimited')],
  ['custom', t('chat.invites.customLimitId')],
];

export const validityChoices = (): [seconds: number, string][] => [
  [0, t('chat.invites.noExpirationId')],
  [3600, t('chat.info.1HourId')],
  [86_400, t('chat.info.1DayId')],
  [604_800, t('chat.info.1WeekId')],
  [2_592_000, t('chat.info.1MonthId')],
  [7_776_000, t('chat.invites.3MonthsId')],
  [31_536_000, t('chat.invites.1YearId')],
];

const isForOne = ({ email }: InviteForm) => email.trim() !== '';

/** Whether the typed number is needed. */
export const wantsCustomUses = (form: InviteForm) => form.uses === 'custom' && !isForOne(form);

export const isComplete = (form: InviteForm) =>
  !wantsCustomUses(form) || Number(form.customUses) >= 1;

function mostUses(form: InviteForm): number | null {
  if (isForOne(form)) return 1;
  if (form.uses === '') return null;
  return Number(form.uses === 'custom' ? form.customUses : form.uses);
}

export const inviteBody = (form: InviteForm) => ({
  label: form.label.trim(),
  max_uses: mostUses(form),
  expires_in: form.validity || null,
  email: form.email.trim() || undefined,
  needs_approval: form.needsApproval,
});

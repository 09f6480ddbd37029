/** The interface kit: what every screen is made of. */
export { toast } from '@/lib/toast';
export { AddButton } from './AddButton';
export { Announced } from './Announced';
export { walkedByArrows } from './arrow-keys';
export { Avatar, avatarColour } from './Avatar';
export { Button, type ButtonKind } from './Button';
export { Caption } from './Caption';
export { Chip, ChipChoice } from './Chip';
export { ChoiceRow } from './ChoiceRow';
export { ChipStrip } from './ChipStrip';
export { columns } from './columns';
export { askFirst, DialogHost, showDialog } from './Dialog';
export { DigitInput, type DigitInputProps } from './DigitInput';
export { Empty } from './Empty';
export { Facts } from './Facts';
export { underWhite } from './fills';
export { FramedRows } from './FramedRows';
export { FocusArea } from './FocusArea';
export {
  androidBlur,
  FloatingChatBarHeight,
  Glass,
  GlassBackdrop,
  GlassBackdropProvider,
} from './Glass';
export { GrowIn } from './GrowIn';
export { goBack, Header, HeaderAction, useLightStatusBar } from './Header';
export { Icon } from './Icon';
export { IconButton, type IconButtonProps } from './IconButton';
export type { IconName, IconProps } from './Pictogram';
export { Input, type InputProps } from './Input';
export { joinEntries } from './join-entries';
export { keptForms } from './kept-forms';
export { legible, veiled } from './legible';
export { ListAwaited } from './ListAwaited';
export { ListTitle } from './ListTitle';
export * from './motion';
export { MovingTitle, TITLE_PAUSE_MS, titleTravel } from './MovingTitle';
export { NameNote } from './NameNote';
export { PicturesWait } from './pictures-wait';
export { Pill } from './Pill';
export { MenuCard, type MenuItem, MenuRows, PopMenu, visualSide } from './PopMenu';
export { Press, type PressProps } from './Press';
export { PullToRefresh } from './PullToRefresh';
export { RiseIn } from './RiseIn';
export { Hint, Row, RowCard, type RowProps, Section } from './Row';
export { RadioRing } from './RadioRing';
export { RowGuard } from './RowGuard';
export { leavesFocus } from './leaves-focus';
export { closeThen } from './leaving-windows';
export { LeftToRight, ResponsiveRow, Screen } from './Screen';
export { SafeKeyboardScrollView, SafeScrollView, useScreenBottomPadding } from './scroll';
export { SearchField } from './SearchField';
export { SettingsLoadState } from './SettingsLoadState';
export { Sentence } from './Sentence';
export { Sheet, SheetItem, type SheetProps } from './Sheet';
export { hasMixedTitle, shortenTitle } from './shorten-title';
export { Steps } from './Steps';
export { Switch } from './Switch';
export { type TabChip, TabChips } from './TabChips';
export { ToastHost } from './Toast';
export { Txt, type TxtProps, useLineHeight } from './Txt';
export { UnreadBadge } from './UnreadBadge';
export { useCaptureProtection } from './use-capture-protection';
export { useClockUntil } from './use-clock-until';
export { useCode } from './use-code';
export { useIsPainted } from './use-is-painted';
export { type Load, type Loaded, useChange, useChanges, useLoad } from './use-load';
export { typedHandle, useNameCheck } from './use-name-check';
export { focusInPage, useFocusPlace } from './use-focus-place';
export { useOnceOnline } from './use-once-online';
export { usePageTitle } from './use-page-title';
export { type Pages, usePages } from './use-pages';
export { useScreenFocus } from './use-screen-focus';
export { useSettled } from './use-settled';
export { useSlide } from './use-slide';
export { useStepBack } from './use-step-back';
export { useOncePerVisit, useVisit, type Visit } from './use-visit';

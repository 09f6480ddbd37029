/** The interface kit: what every screen is made of. */
export { toast } from '@/lib/toast';
export { Announced, type AnnouncedProps } from './Announced';
export { walkedByArrows } from './arrow-keys';
export { Avatar, avatarColour, type AvatarProps } from './Avatar';
export { Button, type ButtonKind, type ButtonProps } from './Button';
export { Caption } from './Caption';
export { Chip, ChipChoice } from './Chip';
export { ChipStrip, type ChipStripProps } from './ChipStrip';
export { columns } from './columns';
export { type DialogAction, DialogHost, showDialog } from './Dialog';
export { DigitInput, type DigitInputProps } from './DigitInput';
export { Empty, type EmptyProps } from './Empty';
export { underWhite } from './fills';
export { FocusArea } from './FocusArea';
export {
  androidBlur,
  FloatingChatBarHeight,
  Glass,
  GlassBackdrop,
  GlassBackdropProvider,
  type GlassProps,
} from './Glass';
export { GrowIn } from './GrowIn';
export { goBack, Header, HeaderAction, type HeaderProps, useLightStatusBar } from './Header';
export { Icon } from './Icon';
export type { IconName, IconProps } from './Pictogram';
export { Input, type InputProps } from './Input';
export { keptForms } from './kept-forms';
export { legible, veiled } from './legible';
export { ListTitle, type ListTitleProps } from './ListTitle';
export * from './motion';
export { MovingTitle, type MovingTitleProps, TITLE_PAUSE_MS, titleTravel } from './MovingTitle';
export { PicturesWait } from './pictures-wait';
export { Pill } from './Pill';
export {
  MenuCard,
  type MenuCardProps,
  type MenuItem,
  MenuRows,
  type MenuRowsProps,
  PopMenu,
  type PopMenuProps,
  visualSide,
} from './PopMenu';
export { Press, type PressProps } from './Press';
export { PullToRefresh, type PullToRefreshProps } from './PullToRefresh';
export { Hint, Row, type RowProps, Section } from './Row';
export { RowGuard } from './RowGuard';
export { leavesFocus } from './leaves-focus';
export { LeftToRight, ResponsiveRow, Screen } from './Screen';
export { SafeKeyboardScrollView, SafeScrollView, useScreenBottomPadding } from './scroll';
export { SearchField } from './SearchField';
export { SettingsLoadState } from './SettingsLoadState';
export { Sentence } from './Sentence';
export { Sheet, SheetItem, type SheetItemProps, type SheetProps } from './Sheet';
export { hasMixedTitle, shortenTitle } from './shorten-title';
export { Steps, type StepsProps } from './Steps';
export { Switch } from './Switch';
export { ToastHost } from './Toast';
export { Txt, type TxtProps, useLineHeight } from './Txt';
export { UnreadBadge, type UnreadBadgeProps } from './UnreadBadge';
export { useCode } from './use-code';
export { type Load, type Loaded, useChange, useLoad } from './use-load';
export { focusInPage, useFocusPlace } from './use-focus-place';
export { usePageTitle } from './use-page-title';
export { useScreenFocus } from './use-screen-focus';
export { useStepBack } from './use-step-back';

/** The interface kit: what every screen is made of. */
export { AddButton } from './buttons/AddButton';
export { Announced } from './text/Announced';
export { chosenByArrows, isChosenByArrow, leaveGroup, walkedByArrows } from './focus/arrow-keys';
export { Avatar, avatarColour } from './Avatar';
export { Button, type ButtonKind } from './buttons/Button';
export { Caption } from './text/Caption';
export { Chip, ChipChoice } from './choices/Chip';
export { ChipStrip } from './choices/ChipStrip';
export { besideText, columns } from './screen/columns';
export { askFirst, DialogHost, showDialog } from './windows/Dialog';
export { CutText } from './text/CutText';
export { DigitInput, type DigitInputProps } from './fields/DigitInput';
export { Empty } from './lists/Empty';
export { Failure } from './lists/Failure';
export { Facts } from './lists/Facts';
export { fieldEdge, settledCard, underWhite } from './look/fills';
export { FullWindow } from './windows/FullWindow';
export { FramedRows } from './lists/FramedRows';
export { FocusArea } from './focus/FocusArea';
export {
  androidBlur,
  FloatingChatBarHeight,
  Glass,
  GlassBackdrop,
  GlassBackdropProvider,
} from './screen/Glass';
export { GrowIn } from './motion/GrowIn';
export { goBack, Header, HeaderAction, useLightStatusBar } from './screen/Header';
export { Icon } from './look/Icon';
export { IconButton, type IconButtonProps } from './buttons/IconButton';
export type { IconName, IconProps } from './look/Pictogram';
export { Input, type InputProps } from './fields/Input';
export { joinEntries } from './lists/join-entries';
export { keptForms } from './fields/kept-forms';
export { LabelledInput } from './fields/LabelledInput';
export { legible, veiled } from './look/legible';
export { ListAwaited } from './lists/ListAwaited';
export { ListTitle } from './text/ListTitle';
export { LongList, type LongListRef } from './lists/LongList';
export * from './motion/motion';
export { MovingTitle, titleTravel } from './screen/MovingTitle';
export { NameNote } from './fields/NameNote';
export { NumberNote } from './fields/NumberNote';
export { useBelowNotices, useButtonsBelowNotices } from './windows/notice-floor';
export { PicturesWait } from './pictures-wait';
export { NoResults } from './lists/NoResults';
export { Pill } from './buttons/Pill';
export { type MenuItem, MenuRows, PopMenu, visualSide } from './windows/PopMenu';
export { Press, type PressProps } from './buttons/Press';
export { PullToRefresh } from './lists/PullToRefresh';
export { RiseIn } from './motion/RiseIn';
export { Hint, Row, RowCard, type RowProps, Section } from './lists/Row';
export { RowChoice, type RowOption } from './choices/RowChoice';
export { RowGuard } from './lists/RowGuard';
export { Later } from './screen/Later';
export { leavesFocus } from './buttons/leaves-focus';
export { closeThen } from './windows/leaving-windows';
export { ButtonPair, LeftToRight, ResponsiveRow, Screen } from './screen/Screen';
export { SafeKeyboardScrollView, SafeScrollView, useScreenBottomPadding } from './screen/scroll';
export { SearchField } from './fields/SearchField';
export { ScreenAwaited, SettingsLoadState } from './screen/SettingsLoadState';
export { Sentence } from './text/Sentence';
export { Sheet, SheetItem, type SheetProps, SheetTitle } from './windows/Sheet';
export { shortenTitle } from './text/shorten-title';
export { spokenIn } from './text/spoken-in';
export { Steps } from './Steps';
export { Switch } from './choices/Switch';
export { TabChips } from './choices/TabChips';
export { TextColumn } from './screen/TextColumn';
export { ToastHost } from './windows/Toast';
export { Txt, type TxtProps, useLineHeight } from './text/Txt';
export { UnreadBadge } from './UnreadBadge';
export { useBackOnce } from './screen/use-back-once';
export { useCaptureProtection } from './screen/use-capture-protection';
export { useChosenInSight } from './choices/use-chosen-in-sight';
export { useClockUntil } from './use-clock-until';
export { useCode, useCodeAhead } from './fields/use-code';
export { useErrorNotice, useFailureNotice } from './loading/use-failure-notice';
export { useFormSaving } from './loading/use-form-saving';
export { isInterrupted, useInterrupting } from './screen/interruption';
export { useIsLate } from './loading/use-is-late';
export { useIsPainted } from './use-is-painted';
export {
  failureOf,
  type Load,
  type Loaded,
  useChange,
  useChanges,
  useLoad,
  useNamedChange,
} from './loading/use-load';
export { typedHandle, useNameCheck } from './fields/use-name-check';
export { useEscape } from './screen/use-escape';
export { focusInPage, useFocusPlace } from './focus/use-focus-place';
export { useOnceOnline } from './loading/use-once-online';
export { useOpenings } from './windows/use-openings';
export { usePageTitle } from './screen/use-page-title';
export { type Pages, usePages } from './lists/use-pages';
export { usePortions } from './lists/use-portions';
export { useSpokenResults } from './lists/use-spoken-results';
export { useSteadyOrder } from './lists/use-steady-order';
export { useScreenFocus } from './screen/use-screen-focus';
export { useSettled } from './fields/use-settled';
export { useSlide } from './buttons/use-slide';
export { useStepBack } from './screen/use-step-back';
export { untilUncovered, useOncePerVisit, useVisit, type Visit } from './screen/use-visit';

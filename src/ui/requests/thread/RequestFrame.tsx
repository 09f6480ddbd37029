/*
 * Lays out one private request as a header, a status banner, the rows of texts and a bottom area,
 * and leaves loading and decisions to its caller. Rows, banner lines and menu items come in as
 * props; the state held here is whether the menu is open. The rows and the bottom area share one
 * keyboard-avoiding view, so both move when the keyboard opens, while the header and banner stay
 * outside it. Banner lines are drawn and also joined into one string, and a change of that string
 * is what gets announced.
 */
import { type ReactElement, type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { announce } from '@/platform/announce';
import { KeyboardAvoidingView } from '@/platform/keyboard';
import {
  Avatar,
  columns,
  FocusArea,
  Header,
  Icon,
  IconButton,
  type MenuItem,
  PopMenu,
  Screen,
  Txt,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { Wallpaper } from '../../message/Wallpaper';
import { RequestRows } from './RequestRows';
import type { ThreadRow } from './thread-rows';

export interface BannerLine {
  /**
   * Also serves as the React key of its line, so the lines of one banner need different texts.
   */
  text: string;
  strong?: boolean;
}

export interface RequestFrameProps {
  /** The group whose team is written to. */
  chatId: string;
  /**
   * Names the avatar when the user is not the writer; for the writer, the subtitle does.
   */
  title: string;
  subtitle: string;
  avatar: string | null | undefined;
  /**
   * Each row's message id becomes its key in the list, so ids must not repeat.
   */
  rows: readonly ThreadRow[];
  /** Shown above the rows if some can't be loaded. */
  missing?: ReactElement;
  /** The user wrote them. */
  mine: boolean;
  /** The request's status. */
  banner: readonly BannerLine[];
  /** Items of the "more" menu. Without any, the button is hidden. */
  actions?: readonly MenuItem[];
  /** Below the messages: the composer, the decision buttons or a `BottomNotice`. */
  children?: ReactNode;
}

/** The screen of a private request, for both sides. */
export function RequestFrame(props: RequestFrameProps) {
  // The empty default lets the length checks and the menu work without a test for undefined.
  const { chatId, title, subtitle, avatar, rows, mine, banner, actions = [] } = props;
  const theme = useTheme();
  const hasWallpaper = usePrefs(({ wallpaper }) => wallpaper === 'doodle');
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Setting state during render makes React render again at once, and the condition is then false,
  // so this can't loop. Without it, a menu whose actions vanish while it is open would spring open
  // again as soon as new actions arrive.
  if (isMenuOpen && actions.length === 0) setMenuOpen(false);

  return (
    <Screen>
      <Header
        title={title}
        right={
          actions.length > 0 && (
            <IconButton
              icon="more"
              label={t('common.moreOptions')}
              color={theme.barInk}
              onPress={() => setMenuOpen(true)}
            />
          )
        }
      >
        <View style={styles.title}>
          <Avatar
            uri={avatar}
            name={mine ? subtitle : title}
            size={38}
            seed={chatId}
            isPrivate={!mine}
          />
          <View style={styles.texts}>
            <Txt
              w="bold"
              size={16.5}
              color={theme.barInk}
              numberOfLines={2}
              cacheText={false}
              accessibilityRole="header"
              aria-level={1}
            >
              {title}
            </Txt>
            <Txt size={12.5} color={theme.barInk2} numberOfLines={1} style={styles.flush}>
              {subtitle}
            </Txt>
          </View>
        </View>
      </Header>
      <Banner lines={banner} />
      <KeyboardAvoidingView behavior="padding" style={styles.body}>
        <View style={styles.body}>
          {hasWallpaper && <Wallpaper />}
          <RequestRows chatId={chatId} rows={rows} missing={props.missing} mine={mine} />
        </View>
        <FocusArea>{props.children}</FocusArea>
      </KeyboardAvoidingView>
      <PopMenu open={isMenuOpen} onClose={() => setMenuOpen(false)} items={actions} />
    </Screen>
  );
}

function Banner({ lines }: { lines: readonly BannerLine[] }) {
  const theme = useTheme();
  // A joined string compares by value, so a new array with the same texts stays silent. A change
  // of `strong` alone isn't announced either.
  useSpokenChanges(lines.map(({ text }) => text).join('\n'));
  return (
    <View style={{ backgroundColor: theme.accentSoft }}>
      <View style={[columns.text, styles.banner]}>
        <Icon name="lock" size={18} color={theme.accent} />
        <View style={styles.lines}>
          {lines.map(({ text, strong }) => (
            <Txt key={text} size={13} w={strong ? 'bold' : 'regular'}>
              {text}
            </Txt>
          ))}
        </View>
      </View>
    </View>
  );
}

/** Announces only changes: screen readers read the first text with the rest of the screen. */
function useSpokenChanges(text: string): void {
  // Starts with the text of the first render, so the effect that runs on mount finds no
  // difference.
  const known = useRef(text);
  useEffect(() => {
    // The whole banner is spoken, not just the line that changed. If "A" and "B" become "A" and
    // "C", both "A" and "C" are heard.
    if (text !== known.current) announce(text);
    known.current = text;
  }, [text]);
}

const styles = StyleSheet.create({
  title: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 4,
  },
  texts: { flex: 1, minWidth: 0 },
  flush: { paddingHorizontal: 0 },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 9,
  },
  lines: { flex: 1, minWidth: 0, gap: 3 },
  body: { flex: 1 },
});

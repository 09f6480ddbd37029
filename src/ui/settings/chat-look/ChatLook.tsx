/*
 * Lets the user set how chats look on this device, with a live preview on top. The controls hold
 * no state of their own: they read a preference, write it back through `set`, and the preview
 * reads the same preferences, so a change shows there at once. Light or dark mode is the
 * exception, as it is kept with the theme and has its own reader and setter. Restoring the
 * defaults writes a whole set of chat preferences in one call.
 */
import { t } from '@/i18n';
import { LRM } from '@/i18n/text';
import { CHAT_PREF_DEFAULTS, type ChatPrefsRecord, setPrefs, usePrefs } from '@/lib/prefs';
import {
  Header,
  Hint,
  type IconName,
  Row,
  RowChoice,
  SafeScrollView,
  Screen,
  Section,
  Steps,
} from '../../kit';
import { setThemeMode, type ThemeMode, useThemeMode } from '../../kit/look/theme';
import { PrefSwitch } from '../PrefSwitch';
import { ChatPreview } from './ChatPreview';

/**
 * The labels are rounded, so 15.5 reads as 16 and 18.5 as 19. The six labels still differ; adding
 * a size of 16 would give two steps the same label.
 */
const TEXT_SIZES = [13, 14, 15.5, 17, 18.5, 20];
/**
 * Radii in layout units, which the preview uses directly as `borderRadius`.
 */
const CORNERS = [4, 8, 12, 16, 18];

/**
 * The titles are looked up once, when this module loads, whereas the other texts here are looked
 * up on each render.
 */
const MODES: [ThemeMode, IconName, string][] = [
  ['system', 'smile', t('settings.matchDeviceSettingsChat')],
  ['light', 'sun', t('settings.lightChat')],
  ['dark', 'moon', t('settings.darkChat')],
];

/** Leaves out the colours, which belong to the whole app. */
const set = (change: Partial<ChatPrefsRecord>): void => setPrefs(change);

/** How chats look on this device, and how messages are written. */
export function ChatLook() {
  // Restoring passes through `set`, which reaches the chat preferences alone, so the mode chosen
  // under `Appearance` is kept.
  return (
    <Screen>
      <Header title={t('settings.chatSettingsSettings')} />
      <SafeScrollView>
        <ChatPreview />
        <Bubbles />
        <Background />
        <Appearance />
        <ChatList />
        <Section title={t('settings.typingChat')}>
          <PrefSwitch
            pref="enterSends"
            title={t('settings.pressEnterToSendChat')}
            sub={t('settings.theReturnKeyOnTheKeyboardSendsChat')}
          />
        </Section>
        <Section>
          <Row
            danger
            chevron={false}
            title={t('settings.restoreDefaultsChat')}
            onPress={() => set(CHAT_PREF_DEFAULTS)}
          />
        </Section>
        <Hint>{t('settings.theseSettingsApplyOnlyToThisDeviceChat')}</Hint>
      </SafeScrollView>
    </Screen>
  );
}

function Bubbles() {
  const textSize = usePrefs((prefs) => prefs.textSize);
  const corner = usePrefs((prefs) => prefs.corner);
  // `LRM` is a left-to-right mark. Put before the number, it turns the label into a string and
  // keeps its direction in right-to-left languages.
  return (
    <>
      <Section title={t('settings.messageTextSizeChat')}>
        <Steps
          accessibilityLabel={t('settings.messageTextSizeChat')}
          values={TEXT_SIZES}
          value={textSize}
          label={(size) => LRM + Math.round(size)}
          onChange={(size) => set({ textSize: size })}
        />
      </Section>
      <Hint>{t('fontSize.messageScope')}</Hint>
      <Section title={t('settings.messageCornerRoundnessChat')}>
        <Steps
          accessibilityLabel={t('settings.messageCornerRoundnessChat')}
          values={CORNERS}
          value={corner}
          label={(radius) => LRM + radius}
          onChange={(radius) => set({ corner: radius })}
        />
      </Section>
    </>
  );
}

/**
 * `ChatPreview` compares this preference with 'doodle' and draws no pattern for another value, so
 * the option's value must stay the same in both places.
 */
function Background() {
  const wallpaper = usePrefs((prefs) => prefs.wallpaper);
  // One text serves as the visible heading and as the label of the choice, so the two can't drift
  // apart.
  const label = t('settings.chatBackgroundChat');
  return (
    <Section title={label}>
      <RowChoice
        label={label}
        options={[
          { value: 'doodle', title: t('settings.kelvorPatternChat') },
          { value: 'plain', title: t('settings.solidColorChat') },
        ]}
        value={wallpaper}
        onChange={(next) => set({ wallpaper: next })}
      />
    </Section>
  );
}

function Appearance() {
  // The chosen mode can be 'system', so this is the user's choice and not whether the app is light
  // or dark right now.
  const chosen = useThemeMode(({ mode }) => mode);
  const label = t('settings.appearanceChat');
  return (
    <Section title={label}>
      <RowChoice
        label={label}
        options={MODES.map(([value, icon, title]) => ({ value, icon, title }))}
        value={chosen}
        onChange={setThemeMode}
      />
    </Section>
  );
}

function ChatList() {
  // The option values are the numbers that get stored, so they can be passed on as `chatLines`
  // unchanged. The switch below them saves its own preference.
  const lines = usePrefs((prefs) => prefs.chatLines);
  const label = t('settings.chatListChat');
  return (
    <Section title={label}>
      <RowChoice
        label={label}
        options={[
          {
            value: 2,
            title: t('settings.twoLinesChat'),
            sub: t('settings.nameAndLatestMessageChat'),
          },
          {
            value: 3,
            title: t('settings.threeLinesChat'),
            sub: t('settings.previewMoreThanOneMessageChat'),
          },
        ]}
        value={lines}
        onChange={(chatLines) => set({ chatLines })}
      />
      <PrefSwitch pref="folderTags" title={t('settings.showFolderNameNextToTheChatChat')} />
    </Section>
  );
}

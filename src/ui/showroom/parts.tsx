/*
 * Gathers samples of the interface kit on one scrolling page. Each part is a component without
 * props, listed by name in a table, and the page shows the part asked for or the whole table in
 * order. Parts that need to respond, such as switches, steps and chips, hold their own state,
 * while other presses do nothing. Larger parts, such as bubbles and overlays, are imported and sit
 * in the same table.
 */
import { type ComponentType, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { dateNow } from '@/platform/time';
import { ChatListRow, type ListedChat } from '../chat-row';
import {
  Avatar,
  Button,
  type ButtonKind,
  ChipStrip,
  Empty,
  Glass,
  Header,
  HeaderAction,
  Hint,
  Icon,
  IconButton,
  type IconName,
  Input,
  LeftToRight,
  ListTitle,
  Pill,
  Press,
  ResponsiveRow,
  Row,
  Section,
  SettingsLoadState,
  Steps,
  Switch,
  Txt,
  underWhite,
  UnreadBadge,
} from '../kit';
import { drawings } from '../kit/look/icons';
import { useTheme } from '../kit/look/theme';
import { Bubbles } from './bubbles';
import { Content } from './content';
import { MessageMenus } from './message-menu';
import { Overlays } from './overlays';
import { hard, say } from './samples';
import { ChatHeaders, Composers } from './writing';

const nothing = () => undefined;

/**
 * Each difficult text appears three times: wrapped freely, cut to one line, and cut to one line
 * with its content flow. The texts are also keys, so they must differ. The digits carry test ids,
 * so their order on screen can be checked in a right-to-left language too.
 */
function Texts() {
  return (
    <View style={styles.padded}>
      <Txt w="bold" size={21}>
        {say.title}
      </Txt>
      <Txt w="light" size={18}>
        {say.title}
      </Txt>
      <Txt>{say.hint}</Txt>
      <Txt dim={2}>{say.hint}</Txt>
      <Txt dim={3} size={13}>
        {say.hint}
      </Txt>
      {Object.values(hard).map((text) => (
        <View key={text}>
          <Txt>{text}</Txt>
          <Txt numberOfLines={1}>{text}</Txt>
          <Txt numberOfLines={1} textFlow="content" dim={2}>
            {text}
          </Txt>
        </View>
      ))}
      <ListTitle w="bold">{hard.mixedTitle}</ListTitle>
      <LeftToRight style={styles.row}>
        {[1, 2, 3].map((digit) => (
          <Txt key={digit} w="bold" size={20} testID={`digit ${digit}`}>
            {digit}
          </Txt>
        ))}
      </LeftToRight>
    </View>
  );
}

const KINDS: ButtonKind[] = ['primary', 'secondary', 'danger', 'ghost'];

/**
 * Each kind is shown at full size, loading, disabled and small. The long label comes last, once as
 * it is and once held to a single line, which shows the two ways it can fit.
 */
function Buttons() {
  return (
    <View style={styles.padded}>
      {KINDS.map((kind) => (
        <View key={kind} style={styles.group}>
          <Button kind={kind} title={say.save} icon="check" onPress={nothing} />
          <ResponsiveRow>
            <Button kind={kind} title={say.save} loading style={styles.half} />
            <Button kind={kind} title={say.save} disabled style={styles.half} />
          </ResponsiveRow>
          <View style={styles.row}>
            <Button small kind={kind} title={say.cancel} onPress={nothing} />
            <Button small kind={kind} title={say.remove} icon="trash" onPress={nothing} />
            <Button small kind={kind} title={say.cancel} loading />
          </View>
        </View>
      ))}
      <Button title={say.longAction} icon="send" onPress={nothing} />
      <Button title={say.longAction} icon="send" singleLine onPress={nothing} />
    </View>
  );
}

/**
 * Among the rows of the first section are a bare false and a fragment with two rows. They are the
 * children that conditional rendering produces, so the section has to cope with a child that draws
 * nothing and with rows one level deeper.
 */
function Rows() {
  const theme = useTheme();
  // Real state, so the first switch can be turned; the disabled one has a fixed value.
  const [isOn, setIsOn] = useState(true);
  // Starts on one of the values offered to Steps, which are 1, 3, 7, 30 and 365, so a step is
  // selected at first.
  const [step, setStep] = useState(3);
  return (
    <>
      <Section title={say.title}>
        <Row icon="bell" title={say.title} onPress={nothing} />
        <Row icon="bell" title={say.title} sub={say.sub} onPress={nothing} />
        <Row icon="clock" title={say.longTitle} value={say.value} onPress={nothing} />
        <Row
          icon="moon"
          title={say.title}
          sub={say.sub}
          right={<Switch value={isOn} onValueChange={setIsOn} />}
        />
        <Row
          icon="lock"
          title={say.cancel}
          right={<Switch value disabled onValueChange={nothing} />}
        />
        <Row icon="users" title={say.typed} right={<Pill text="24" />} onPress={nothing} />
        <Row icon="trash" title={say.remove} danger onPress={nothing} />
        {false}
        <>
          <Row icon="info" title={say.typed} />
          <Row icon="phone" title={say.typed} right={<Button small title={say.more} />} />
        </>
      </Section>
      <Hint>{say.hint}</Hint>
      <Section>
        <Row icon="bell" tint="#D2574B" title={say.title} onPress={nothing} />
        <Row icon="globe" tint="#3B6FB6" title={say.cancel} value={say.value} onPress={nothing} />
        <Row title={say.longTitle} sub={say.sub} chevron={false} onPress={nothing} />
      </Section>
      <Section title={say.value}>
        <Steps
          values={[1, 3, 7, 30, 365]}
          value={step}
          onChange={setStep}
          accessibilityLabel={say.value}
          label={String}
        />
      </Section>
      <View style={[styles.padded, styles.row]}>
        <Pill text={say.value} />
        <Pill text="24" color={theme.accentInk} bg={underWhite(theme, theme.accent)} />
        <Pill text={say.longTitle} color={theme.danger} bg={theme.surface2} />
      </View>
    </>
  );
}

/**
 * The inputs are uncontrolled: defaultValue fills them once and typing then works without state
 * here. The amount is 1.5 in Arabic digits with the Arabic decimal mark, in a field that runs left
 * to right.
 */
function Fields() {
  return (
    <View style={styles.padded}>
      <Input placeholder={say.placeholder} />
      <Input accessibilityLabel={say.placeholder} defaultValue={say.typed} />
      <Input accessibilityLabel="email" ltr defaultValue="layla@example.org" />
      <Input ltr code placeholder="KV-٠٠٠-٠٠٠" />
      <Input ltr inputMode="decimal" accessibilityLabel="amount" defaultValue="١٫٥" />
      <Input accessibilityLabel="text" multiline defaultValue={say.hint} />
    </View>
  );
}

function Icons() {
  const theme = useTheme();
  // Taken from the drawings themselves, so an added icon appears without a change here. The cast
  // is needed because Object.keys returns plain strings.
  return (
    <View style={[styles.padded, styles.grid]}>
      {(Object.keys(drawings) as IconName[]).map((name) => (
        <View key={name} style={styles.icon} testID={`icon ${name}`}>
          <Icon name={name} size={28} color={theme.ink} />
          <Txt size={10} dim={2} center numberOfLines={1}>
            {name}
          </Txt>
        </View>
      ))}
    </View>
  );
}

function Pictures() {
  const theme = useTheme();
  // Names that make initials hard: two words, Arabic, an accent, Greek, a leading digit, nothing
  // at all and a leading emoji. They are used as keys, so a name may appear once.
  const names = ['Ann Lee', 'ليلى الحداد', 'Zoë', 'عبد الرحمن', 'Ωmega', '7 Days', '', '🎈 Party'];
  return (
    <View style={styles.padded}>
      <View style={styles.row}>
        {names.map((name) => (
          <Avatar key={name} name={name} size={40} />
        ))}
      </View>
      <View style={styles.row}>
        <Avatar name="Ann Lee" uri={PICTURE} size={56} />
        <Avatar name="Ann Lee" uri="/no-such-picture.png" size={56} />
        <Avatar name="Ann Lee" seed="abc" size={88} />
      </View>
      <View style={styles.row}>
        {[3, 24, '999+'].map((value) => (
          <View key={value} style={styles.row}>
            <UnreadBadge value={value} />
            <UnreadBadge value={value} muted />
            <UnreadBadge value={value} quiet />
            <UnreadBadge value={value} compact />
          </View>
        ))}
      </View>
      <View style={[styles.behind, { backgroundColor: theme.accent }]}>
        <Glass style={styles.glass}>
          <Txt>{say.title}</Txt>
        </Glass>
      </View>
    </View>
  );
}

/**
 * An SVG within the address, so it loads without a network. %23 is an encoded #, which would
 * otherwise start a fragment and cut the picture off at its first colour.
 */
const PICTURE =
  'data:image/svg+xml,%3Csvg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"%3E%3Crect width="8" height="8" fill="%23f4b860"/%3E%3Ccircle cx="4" cy="5" r="2.4" fill="%23c8553d"/%3E%3C/svg%3E';

/**
 * Read once when the module loads, so the chats' ages are measured from the same moment and do not
 * shift between renders.
 */
const NOW = dateNow();
const HOUR = 3_600_000;
/**
 * Defaults to a group whose last message came an hour before the module loaded. The id is the
 * row's key and must be unique.
 */
const chat = (id: string, more: Partial<ListedChat>): ListedChat => ({
  id,
  kind: 'group',
  title: say.title,
  last_text: say.hint,
  last_sender: say.typed,
  last_at: NOW - HOUR,
  ...more,
});
const peer = { name: say.typed, avatar: null };
/**
 * The times cover different spans: one hour, 30 hours, which is at least a day back, and 90 hours,
 * which is three days and 18 hours. Chats without a last message have an empty text and a last_at
 * of 0. The first three are drawn again with three lines, so their place in the list matters.
 */
const CHATS: ListedChat[] = [
  chat('plain', { unread: 3 }),
  chat('long', { title: say.longTitle, unread: 1200, muted: true, last_at: NOW - 30 * HOUR }),
  chat('arabic', { title: hard.arabicTitle, last_text: hard.withAddress, pinned: true }),
  chat('english', { title: hard.englishTitle, official: true, last_text: 'See you at 9' }),
  chat('mixed', { title: hard.mixedTitle, unread: 12, unread_mentions: 2 }),
  chat('brand', { title: say.title, brand: { name: 'Olive Tree', verified: true } }),
  chat('brand long', { title: say.longTitle, brand: { name: 'Olive Tree' }, unread_mentions: 1 }),
  chat('channel', { format: 'channel', room: { live: true }, last_at: NOW - 90 * HOUR }),
  chat('saved', { kind: 'saved', last_text: '', last_at: 0 }),
  chat('support', {
    kind: 'support',
    support: {
      status: 'open',
      closes_at: 0,
      role: 'student',
      parent: { id: 'p', title: say.longTitle },
      peer,
    },
  }),
  chat('empty', { last_text: '', last_at: 0 }),
];

/**
 * The second list reuses ids from the first. This causes no clash, because React compares keys
 * within one array and these are two. The tag is the fifth chip label, so say.chips needs at least
 * five entries.
 */
function Chats() {
  return (
    <>
      {CHATS.map((one) => (
        <ChatListRow key={one.id} chat={one} onPress={nothing} />
      ))}
      {CHATS.slice(0, 3).map((one) => (
        <ChatListRow key={one.id} chat={one} lines={3} tag={say.chips[4]} onPress={nothing} />
      ))}
    </>
  );
}

function Headers() {
  const theme = useTheme();
  // One element made ahead with the bar's own ink colour, as the button lies on the header and not
  // on the page.
  const more = <IconButton icon="more" label={say.more} color={theme.barInk} />;
  return (
    <View style={styles.group}>
      <Header title={say.title} subtitle={say.sub} right={more} onTitle={nothing} />
      <Header title={say.longTitle} right={<HeaderAction title={say.save} onPress={nothing} />} />
      <Header title={hard.arabicTitle} back={false} />
      <Header title={hard.englishTitle} subtitle={hard.mixedTitle} />
      <Header right={<HeaderAction title={say.longAction} onPress={nothing} />}>
        <View style={[styles.row, styles.half]}>
          <Avatar name={say.typed} size={34} />
          <Txt color={theme.barInk}>{say.typed}</Txt>
        </View>
      </Header>
    </View>
  );
}

function Chips() {
  const theme = useTheme();
  // An index into say.chips, shared by both strips: a choice in one shows in the other too.
  const [chosen, setChosen] = useState(0);
  // The same elements go into both strips. The second takes the first two, so when a later chip is
  // chosen, such as index 3, it shows none as selected.
  const chips = say.chips.map((label, index) => (
    <Press
      key={label}
      haptic={false}
      accessibilityRole="tab"
      accessibilityState={{ selected: index === chosen }}
      onPress={() => setChosen(index)}
      style={[
        styles.chip,
        { backgroundColor: index === chosen ? theme.accentSoft : theme.surface2 },
      ]}
    >
      <Txt color={index === chosen ? theme.accent : theme.ink2}>{label}</Txt>
    </Press>
  ));
  // The second strip passes one colour as its background and as fadeColor. The two have to agree,
  // or the fade at the edge would show as a band of another colour.
  return (
    <View style={styles.group}>
      <ChipStrip testID="strip" accessibilityRole="tablist">
        {chips}
      </ChipStrip>
      <ChipStrip
        accessibilityRole="tablist"
        style={{ backgroundColor: theme.surface }}
        fadeColor={theme.surface}
      >
        {chips.slice(0, 2)}
      </ChipStrip>
    </View>
  );
}

/**
 * The load state comes twice: without an error, as while waiting, and with one. Both get a retry
 * that does nothing, so neither changes when pressed.
 */
function States() {
  return (
    <>
      <Empty
        icon="chats"
        title={say.title}
        sub={say.hint}
        action={<Button title={say.more} onPress={nothing} />}
      />
      <SettingsLoadState retry={nothing} />
      <SettingsLoadState error={say.failed} retry={nothing} />
    </>
  );
}

/**
 * The keys serve as the names that Parts accepts and as the headings on the full page, and their
 * order is the order shown. A new part appears once it has an entry here.
 */
const PARTS: Record<string, ComponentType> = {
  texts: Texts,
  buttons: Buttons,
  rows: Rows,
  fields: Fields,
  icons: Icons,
  pictures: Pictures,
  chats: Chats,
  headers: Headers,
  chips: Chips,
  states: States,
  overlays: Overlays,
  content: Content,
  'chat headers': ChatHeaders,
  composers: Composers,
  bubbles: Bubbles,
  'message menu': MessageMenus,
};

/** One part of the kit, or all of them. */
export function Parts({ only }: { only?: string }) {
  // A missing, empty or unknown name falls back to the full list instead of a blank page. With
  // only set to 'rows' the list is ['rows'], and the heading is left out because there is just one
  // part.
  const names = only && PARTS[only] ? [only] : Object.keys(PARTS);
  return (
    <ScrollView testID="parts">
      {names.map((name) => {
        // The capital letter matters: JSX treats a lowercase name as a built-in element and not as
        // this variable. The check before rendering covers a lookup that finds nothing.
        const Part = PARTS[name];
        return (
          <View key={name}>
            {names.length > 1 && (
              <Txt w="bold" dim={3} style={styles.name}>
                {name}
              </Txt>
            )}
            {Part && <Part />}
          </View>
        );
      })}
    </ScrollView>
  );
}

/**
 * The half style has flex 1, so two buttons side by side share a row equally, and a lone element
 * takes the space left over, as in the header with an avatar.
 */
const styles = StyleSheet.create({
  padded: { padding: 16, gap: 12 },
  group: { gap: 8 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  half: { flex: 1 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  icon: { width: 60, alignItems: 'center', paddingVertical: 6 },
  behind: { padding: 24 },
  glass: { padding: 14 },
  chip: { minHeight: 36, borderRadius: 18, paddingHorizontal: 14, justifyContent: 'center' },
  name: { padding: 16 },
});

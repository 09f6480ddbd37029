import type { ReactNode } from 'react';
import { router } from '@/lib/navigation';
import { type OwnedScreen, type PlainScreen, plainScreen, screenOf } from '@/lib/screens';
import { type IconName, Row, Section } from '../kit';

interface EntryWords {
  icon: IconName;
  title: string;
  sub?: string;
  value?: string;
}

/** A row that opens a screen, perhaps one with an id, or runs `onPress`. */
export type Entry = EntryWords &
  (
    | { screen: PlainScreen; id?: undefined }
    | { screen: OwnedScreen; id: string }
    | { onPress: () => void }
  );

function open(entry: Entry): void {
  if ('onPress' in entry) entry.onPress();
  else if (entry.id === undefined) router.push(plainScreen(entry.screen));
  else router.push(screenOf(entry.screen, entry.id));
}

interface ScreensSectionProps {
  title?: string;
  /** Entries that are false are left out. */
  entries: readonly (Entry | false)[];
  /** Other rows, placed first. */
  children?: ReactNode;
}

/** Rows that open other screens. */
export function ScreensSection({ title, entries, children }: ScreensSectionProps) {
  const shown = entries.filter((entry) => entry !== false);
  if (shown.length === 0 && children === undefined) return null;
  return (
    <Section title={title}>
      {children}
      {shown.map((entry) => {
        const { icon, title, sub, value } = entry;
        return <Row key={title} {...{ icon, title, sub, value }} onPress={() => open(entry)} />;
      })}
    </Section>
  );
}

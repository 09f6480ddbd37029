import type { Href } from 'expo-router';
import type { ReactNode } from 'react';
import { router } from '@/lib/navigation';
import { screenOf } from '../common/open-screen';
import { type IconName, Row, Section } from '../kit';

/** A row that leads somewhere. */
export interface Entry {
  icon: IconName;
  title: string;
  sub?: string;
  value?: string;
  /** The path of the screen it opens... */
  screen?: string;
  /** ...and of whose it is. */
  id?: string;
  /** In place of a screen. */
  onPress?: () => void;
}

interface ScreensSectionProps {
  title?: string;
  /** Those that don't count are left out. */
  entries: readonly (Entry | false)[];
  /** Other rows, which come first. */
  children?: ReactNode;
}

/** Rows that lead to other screens. */
export function ScreensSection({ title, entries, children }: ScreensSectionProps) {
  const shown = entries.filter((entry) => entry !== false);
  if (shown.length === 0 && children === undefined) return null;
  return (
    <Section title={title}>
      {children}
      {shown.map(({ screen = '', id, onPress, ...row }) => (
        <Row
          key={`${screen} ${id} ${row.title}`}
          {...row}
          onPress={
            onPress ??
            (() => router.push(id === undefined ? (`/${screen}` as Href) : screenOf(screen, id)))
          }
        />
      ))}
    </Section>
  );
}

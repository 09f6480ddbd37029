export interface EmojiInTextProps {
  id: string;
  /** The plain emoji that it replaces. */
  alt: string;
  size: number;
}

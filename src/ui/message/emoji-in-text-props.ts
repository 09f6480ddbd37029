export interface EmojiInTextProps {
  id: string;
  /** The plain emoji that it stands over. */
  alt: string;
  size: number;
}

/*
 * Shows a chat's preview as cut text, led by the sender in a colour of its own.
 */
import { CutText } from '../kit/text/CutText';

export interface ChatPreviewProps {
  /** With a colon and a space; '' to show none. */
  sender: string;
  senderColor: string;
  text: string;
  lines: number;
  /**
   * Passed on inverted: true turns `cacheText` off.
   */
  sensitive: boolean;
}

export const ChatPreview = ({ sender, senderColor, text, lines, sensitive }: ChatPreviewProps) => (
  <CutText
    size={14.5}
    dim={2}
    lines={lines}
    lead={{ text: sender, color: senderColor }}
    cacheText={!sensitive}
    style={{ flex: 1, minWidth: 0 }}
  >
    {text}
  </CutText>
);

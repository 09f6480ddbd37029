import { CutText } from '../kit/text/CutText';

export interface ChatPreviewProps {
  /** With a colon and a blank; '' for nobody. */
  sender: string;
  senderColor: string;
  text: string;
  lines: number;
  sensitive: boolean;
}

/** What was last written in a chat, and by whom. */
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

/*
 * Connects a chat's search, mention, people, support and promo overlays to the one value `open`,
 * so opening one closes another. All of them stay rendered and are told whether they are open.
 * Their results go back up through the callbacks: a message number to jump to, a new scope, or the
 * next tool to open.
 */
import { usePrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import type { ChatTool } from './ChatToolsHost';
import { ChatMentions } from './mentions/ChatMentions';
import { MentionSheet } from './mentions/MentionSheet';
import type { MentionStepper } from './mentions/use-mention-steps';
import type { FilterResult } from './people/filter-choice';
import { setHiddenSenders } from './people/hidden-senders';
import { PeopleFilter } from './people/PeopleFilter';
import type { SenderScope } from './people/use-sender-scope';
import { PromoSheet } from './PromoSheet';
import { SearchOverlay } from './search/SearchOverlay';
import { SupportSheet } from './support/SupportSheet';

export interface ChatToolsProps {
  chatId: string;
  open: ChatTool | null;
  onOpen: (tool: ChatTool | null) => void;
  /** Only messages of these people are shown; null for all. */
  scope: SenderScope | null;
  onScope: (scope: SenderScope | null) => void;
  /** Whether the timeline would show a message. */
  isShown: (message: MessageRecord) => boolean;
  onJump: (seq: number) => void;
  mentions: Pick<MentionStepper, 'previous' | 'goTo'>;
}

/**
 * One shared array, so that an empty list is the same object in each render.
 */
const NOBODY: readonly string[] = [];

/** Sheets and overlays that a chat's menus and bars open. */
export function ChatTools(props: ChatToolsProps) {
  const { chatId, open, onOpen, scope, isShown, mentions } = props;
  const onClose = () => onOpen(null);
  const hidden = usePrefs(({ hiddenSenders }) => hiddenSenders[chatId]) ?? NOBODY;
  // Closes the overlay before acting, so that the jump happens with the timeline in view.
  const closeFirst = (act: (seq: number) => void) => (seq: number) => {
    onClose();
    act(seq);
  };

  // Applies both halves of the filter: hidden senders are saved in the preferences, while the
  // people to show exclusively become the parent's scope. An empty `only` ends the scope.
  const filter = ({ only, hidden: hide, names }: FilterResult) => {
    onClose();
    setHiddenSenders(chatId, hide);
    const { ids = [], names: before = [] } = scope ?? {};
    // Prefers the name from the filter, then the one known from the current scope. With scope ids
    // [a, b] and names [Ann, Bob], choosing b without a name finds Bob at index 1. For an id in
    // neither, `indexOf` gives -1 and the name is ''.
    const nameOf = (id: string, index: number) => names[index] || before[ids.indexOf(id)] || '';
    props.onScope(only.length > 0 ? { ids: only, names: only.map(nameOf) } : null);
  };

  // `onAll` goes straight from the mention menu to the list, with no closed state between. Closing
  // and reopening a support chat share one sheet, told apart by `change`.
  return (
    <>
      <SearchOverlay
        open={open === 'search'}
        chatId={chatId}
        isShown={isShown}
        onClose={onClose}
        onPick={closeFirst(props.onJump)}
      />
      <ChatMentions
        open={open === 'mentions'}
        id={chatId}
        isShown={isShown}
        onClose={onClose}
        onPick={closeFirst(mentions.goTo)}
      />
      <MentionSheet
        open={open === 'mentionMenu'}
        chatId={chatId}
        onClose={onClose}
        onPrevious={() => void mentions.previous()}
        onAll={() => onOpen('mentions')}
      />
      <PeopleFilter
        open={open === 'people'}
        chatId={chatId}
        state={{ only: scope?.ids ?? NOBODY, hidden }}
        onClose={onClose}
        onApply={filter}
      />
      <SupportSheet
        chatId={chatId}
        change={open === 'close' || open === 'reopen' ? open : null}
        onClose={onClose}
      />
      <PromoSheet open={open === 'promo'} chatId={chatId} onClose={onClose} />
    </>
  );
}

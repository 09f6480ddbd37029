import { useRef } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { isChatOpen, openChatScreen, router } from '@/lib/navigation';
import type { MessageRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import { savedText, saveToPhone, shareOut } from '@/lib/share';
import { type OriginalSource, saveOriginal } from '@/lib/share/original';
import { deleteMessage, jumpOnReturn } from '@/lib/store';
import { toast } from '@/lib/toast';
import { askFirst } from '../kit';
import type { ViewerAction } from './viewer-menu';

interface InFront {
  chatId: string;
  message: MessageRecord | null;
  video: boolean;
  original: OriginalSource | null;
  onDeleted: (messageId: string) => void;
}

async function attempt(work: () => Promise<unknown>, done?: string): Promise<void> {
  try {
    await work();
    if (done) toast(done);
  } catch (error) {
    toast(errText(error), 'err');
  }
}

/**
 * Returns to the chat's open screen, which then jumps to the message or replies to it. If there is
 * none, opens the chat at the message.
 */
function returnToChat(chatId: string, { seq }: MessageRecord, reply: boolean): void {
  const isBelow = isChatOpen(chatId);
  if (isBelow || reply) jumpOnReturn(chatId, seq ?? 0, reply);
  openChatScreen(chatId, isBelow ? undefined : seq);
}

/** Asks first; true when the message is gone. */
async function deleteAsked(chatId: string, m: MessageRecord, video: boolean): Promise<boolean> {
  const question = video
    ? t('viewer.deleteThisVideoForEveryoneViewer')
    : t('viewer.deleteThisImageForEveryoneViewer');
  const hasAgreed = await askFirst(t('chat.deleteId'), question, {
    text: t('admin.chat.deleteId'),
    style: 'destructive',
  });
  if (hasAgreed) await deleteMessage(chatId, m);
  return hasAgreed;
}

/** What the rows of the viewer's menu do. */
export function useViewerActions(inFront: InFront): (action: ViewerAction) => void {
  const { chatId, message, video, original, onDeleted } = inFront;
  const isDownloading = useRef(false);

  const download = async () => {
    if (!original || isDownloading.current) return;
    isDownloading.current = true;
    await saveOriginal(original, video);
    isDownloading.current = false;
  };

  return (action) => {
    if (action === 'original') return void download();
    if (!message) return undefined;
    switch (action) {
      case 'save':
        return void attempt(() => saveToPhone(message), savedText(video));
      case 'all media':
        return router.replace(screenOf('chat/files', chatId));
      case 'show in chat':
        return returnToChat(chatId, message, false);
      case 'reply':
        return returnToChat(chatId, message, true);
      case 'share':
        return void attempt(() => shareOut(message));
      case 'delete':
        return void attempt(async () => {
          if (!(await deleteAsked(chatId, message, video))) return;
          onDeleted(message.id);
          toast(t('admin.chat.deletedId'));
        });
    }
  };
}

/*
 * Opens, archives and downloads a chat's files on behalf of the tiles that show them. Plain files
 * go to openAttachment and the other kinds to the viewer. Archiving runs through useChange and
 * then tells the owner of the list, while the id of the file being saved is shared state that
 * holds back further downloads.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { ChatRecord, FileItemRecord } from '@/lib/records';
import { openAttachment } from '@/lib/share';
import { saveOriginal } from '@/lib/share/original';
import { toast } from '@/lib/toast';
import { openViewer, type SmallPicture } from '../common/open-viewer';
import { useChange } from '../kit';
import type { FileActions } from './FileTile';
import { isRestricted, originalOf } from './visibility';

/** What a press on a file, or on one of its buttons, does. */
export function useFileActions(
  chatId: string,
  chat: ChatRecord | undefined,
  /** Called when a file has been archived or unarchived; undefined if the user may not do that. */
  onArchived: ((file: FileItemRecord) => void) | undefined,
): FileActions {
  const [downloading, setDownloading] = useState<string | null>(null);
  const [, change] = useChange();

  const open = (file: FileItemRecord, picture?: SmallPicture) => {
    const { id, kind, url, seq, mime, name, private_thread: privateThread } = file;
    const isProtected = isRestricted(file, chatId, chat);
    if (kind !== 'file') {
      // A restricted file is passed on with its protection flag in place of its file id.
      const access = isProtected ? { isProtected } : { fileId: id };
      // Whatever is neither a plain file nor an image is opened as video.
      const video = kind !== 'image';
      return openViewer({ uri: url, chatId, seq, video, privateThread, ...access }, picture);
    }
    // Restricted files can be shown only in the viewer, which doesn't take plain files.
    if (isProtected) return toast(t('media.viewerUnavailable'), 'err');
    const browserOnly = !!chat?.locked_content;
    openAttachment(url, { mime, name, browserOnly }).catch((error: unknown) =>
      toast(errText(error), 'err'),
    );
    return undefined;
  };

  const toggle = (file: FileItemRecord) => {
    // The request names the wanted state instead of asking for a flip, so sending it twice has the
    // same meaning.
    const archived = !file.archived;
    void change(
      () =>
        carryOut('POST /chats/:id/files/:file/archive', {
          id: chatId,
          file: file.id,
          body: { archived },
        }),
      {
        done: () => {
          toast(
            archived
              ? t('chat.files.archivedItWillStayInTheCommunityId')
              : t('chat.files.unarchivedId'),
          );
          // The owner gets a copy with the new flag; the file passed in stays unchanged.
          onArchived?.({ ...file, archived });
        },
      },
    );
  };

  const download = async (file: FileItemRecord) => {
    // A press during a download is dropped, not queued.
    if (downloading !== null) return;
    setDownloading(file.id);
    await saveOriginal(originalOf(file, chatId), file.kind === 'video');
    setDownloading(null);
  };

  return {
    open,
    toggle: onArchived && toggle,
    download: (file) => void download(file),
    downloading,
  };
}

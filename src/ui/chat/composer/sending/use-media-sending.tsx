/*
 * Connects the attach sheet, the camera button and dropped files with the code that sends media. A
 * route gets its files, asks slowGuard and sends; then sent clears the draft and starts the
 * slow-mode wait. Photos and plain files go straight to the store, while videos go to a single
 * VideoJob, which triggers sent only when the message is handed over. The options are those of the
 * render in which the route began, so later typing doesn't change what goes along.
 */
import { type ReactElement, type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { t } from '@/i18n';
import { CHAT_VIDEO_MAX_BYTES, chatVideoMime } from '@/lib/chat-video';
import { errText } from '@/lib/error-texts';
import { sendFile } from '@/lib/store';
import { toast } from '@/lib/toast';
import { eraseLocation } from '@/lib/video-location';
import { type PickedFile, pickDocument } from '@/platform/document-picker';
import { fileSize } from '@/platform/files';
import { pickVideo } from '@/platform/photo-picker';
import type { AttachAction, AttachItem } from '../AttachSheet';
import type { SendOptions } from '../draft';
import type { WritingRights } from '../rules';
import type { ComposerState } from '../use-composer';
import { FileDrop } from './FileDrop';
import { optionsFor } from './send-options';
import { choosePhotos, sendPhotos } from './send-photos';
import { VideoJob } from './video-job';
import { VideoLimit } from './VideoLimit';
import { VideoOnItsWay } from './VideoPreparation';

/** Sends photos, videos and files: entries of the attach sheet, and a video's progress. */
export interface MediaSending {
  gallery: (AttachItem | false)[];
  /** Stands below the gallery. */
  galleryHint: ReactNode;
  file: AttachAction | false;
  takePhoto: () => void;
  /** A video is being prepared, uploaded or paused. Nothing else can be written until then. */
  inProgress: boolean;
  /** A video is being sent with the text in the field, which must not be sent again. */
  isRunning: boolean;
  /** Cancels the video of a private text that is discarded. */
  stop: () => void;
  /** Stands above the field. */
  view: ReactElement | null;
}

export function useMediaSending(
  composer: ComposerState,
  { mediaOff, richMedia }: Pick<WritingRights, 'mediaOff' | 'richMedia'>,
): MediaSending {
  const { chatId, options, slowGuard, sent } = composer;
  // One job per mount, bound to the chatId of the first render.
  const [job] = useState(() => new VideoJob(chatId));
  const videoIs = useStore(job.state, ({ video }) => video?.kind);
  useEffect(() => () => job.stop(), [job]);
  const inProgress = videoIs !== undefined && videoIs !== 'copying';

  const sendVideo = async (picked: Parameters<VideoJob['send']>[0], along: SendOptions) => {
    // Must finish before the job reads the file. If it fails, nothing is sent and tell shows the
    // error.
    await eraseLocation(picked.uri);
    await job.send(picked, { options: along, onSent: () => sent(along) });
  };

  const photos = async (from: 'gallery' | 'camera') => {
    const chosen = await choosePhotos(from, chatId, options);
    // Asked after the picker closes, so the time spent choosing counts towards the wait, and a
    // user who chose nothing sees no slow-mode notice.
    if (chosen.length === 0 || !slowGuard()) return;
    sendPhotos(chatId, chosen, options);
    // Runs before a failed photo is handled, as a rejected promise is dealt with later. The other
    // way round, clearing the draft could remove the text that sendPhotos gives back.
    sent(options);
  };

  const galleryVideo = async () => {
    const picked = await pickVideo();
    if (picked && slowGuard()) await sendVideo(picked, options);
  };

  const attachFile = async (file: PickedFile, along: SendOptions) => {
    const { uri, name, mimeType, size = 0 } = file;
    // An absent size counts as 0, so the file itself is measured before it is called empty. Videos
    // are recognised ahead of the size limit below because the job can upload large ones in parts.
    if (size === 0 && (await fileSize(uri)) === 0) {
      toast(t('chat.theFileIsEmpty'), 'err');
    } else if (chatVideoMime(mimeType, name)) {
      const picked = { uri, width: 0, height: 0, fileSize: size, fileName: name, mimeType };
      if (slowGuard()) await sendVideo(picked, along);
    } else if (size > CHAT_VIDEO_MAX_BYTES) {
      toast(t('chat.theFileIsLargerThan95MbId'), 'err');
    } else if (slowGuard()) {
      const mime = mimeType || 'application/octet-stream';
      // Removes the location from a video that is sent as a plain file.
      if (mime.startsWith('video/')) await eraseLocation(uri);
      sendFile(chatId, { uri, name, mime, size, ...along });
      sent(along);
    }
  };

  const document = async () => {
    const file = await pickDocument();
    if (file) await attachFile(file, options);
  };

  const dropped = async (files: PickedFile[]) => {
    for (const [index, file] of files.entries()) {
      // options stays as it was at the drop, although sent clears the draft after the first file:
      // index 0 carries the text, index 1 an empty one.
      await attachFile(file, optionsFor(index, options));
    }
  };

  // The buttons don't wait for a result, so a rejection while picking, erasing or sending ends
  // here as a notice.
  const tell = (work: Promise<void>) => void work.catch((error) => toast(errText(error), 'err'));

  // With mediaOff and richMedia both false, the photo and camera entries remain, but videos and
  // files are gone.
  return {
    gallery: [
      !mediaOff && {
        id: 'photo',
        icon: 'image',
        title: t('chat.photoFromGalleryId'),
        run: () => tell(photos('gallery')),
      },
      richMedia && {
        id: 'video',
        icon: 'play',
        title: t('chat.videoFromGalleryId'),
        run: () => tell(galleryVideo()),
      },
      !mediaOff && {
        id: 'camera',
        icon: 'camera',
        title: t('chat.takeAPhotoId'),
        run: () => tell(photos('camera')),
      },
    ],
    galleryHint: richMedia && <VideoLimit />,
    file: richMedia && {
      id: 'file',
      icon: 'doc',
      tabLabel: t('attachments.file'),
      title: t('chat.fileOrDocumentId'),
      run: () => tell(document()),
    },
    takePhoto: () => tell(photos('camera')),
    inProgress,
    isRunning: videoIs !== undefined,
    stop: () => job.stop(),
    view: (
      <>
        <FileDrop
          enabled={richMedia && !mediaOff && !composer.editing && !inProgress}
          onFiles={(files) => tell(dropped(files))}
        />
        <VideoOnItsWay job={job} />
      </>
    ),
  };
}

import { createStore } from 'zustand';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import {
  abandonVideoUpload,
  CHAT_VIDEO_MAX_BYTES,
  chatVideoMime,
  type ChatVideoUpload,
  isUploadRefused,
  localVideoSize,
  newVideoUploadId,
  prepareChatVideo,
  releasePreparedVideo,
  stageOutgoingVideo,
  uploadChatVideo,
} from '@/lib/chat-video';
import { errText } from '@/lib/error-texts';
import { gbLabel, knownPricing } from '@/lib/pricing';
import { sendMedia, sendUploadedVideo } from '@/lib/store';
import { removeCacheFiles } from '@/lib/store/delivery/outgoing-files';
import { toast } from '@/lib/toast';
import { askBeforeClosing } from '@/platform/page';
import type { PickedVideo } from '@/platform/photo-picker';
import type { SendOptions } from '../draft';

const GIB = 1024 ** 3;

/** The state of a video being sent. `copying` takes only a moment. */
export type VideoState =
  | { kind: 'copying' }
  | { kind: 'preparing' | 'uploading' | 'paused' | 'finishing'; part: number };

/** What a video is sent with, fixed when it was picked. */
export interface Sending {
  options: SendOptions;
  /** Called once the message is in the outbox. */
  onSent: () => void;
}

interface PendingVideoUpload extends ChatVideoUpload, Sending {
  /** The uploaded share, from 0 to 1. */
  part: number;
  isCancelled: boolean;
}

/** Chats with a video that would be lost if the page closed. */
const busy = new Set<string>();
askBeforeClosing(() => busy.size > 0);

/**
 * Sends videos, one at a time. A small one is compressed and handed to the store, a large one is
 * uploaded in parts first. An interrupted upload waits until it is resumed or cancelled.
 */
export class VideoJob {
  readonly state = createStore<{ video: VideoState | null }>(() => ({ video: null }));
  /** The running step. */
  #running: AbortController | undefined;
  #pending: PendingVideoUpload | undefined;

  constructor(private readonly chatId: string) {}

  /** Does nothing while another video is being sent. */
  async send(picked: PickedVideo, sending: Sending): Promise<void> {
    if (this.#running || this.#pending) return letGoOf(picked);
    await this.#run(async (signal, show) => {
      show({ kind: 'copying' });
      const size = (await localVideoSize(picked.uri)) || (picked.fileSize ?? 0);
      if (signal.aborted) return null;
      const { chat_video_max_gb: mostGb } = knownPricing();
      const mime = chatVideoMime(picked.mimeType, picked.fileName ?? picked.uri);
      if (size > mostGb * GIB) {
        toast(t('media.videoLimit', { size: gbLabel(mostGb) }), 'err');
      } else if (size <= CHAT_VIDEO_MAX_BYTES) {
        const video = { ...picked, fileSize: size, mimeType: mime ?? picked.mimeType };
        await this.#sendWhole(video, sending, signal, show);
      } else if (mime) {
        this.#pending = {
          id: newVideoUploadId(),
          chatId: this.chatId,
          source: {
            uri: picked.uri,
            size,
            mime,
            name: picked.fileName,
            w: picked.width,
            h: picked.height,
            duration: Math.round((picked.duration ?? 0) / 1000),
          },
          isPrivate: sending.options.isPrivate,
          ...sending,
          part: 0,
          isCancelled: false,
        };
      } else {
        toast(errText(new ApiError(415, 'bad_type')), 'err');
      }
      return null;
    });
    if (this.#pending) await this.resume();
    else letGoOf(picked);
  }

  /** Uploads the waiting large video, or its missing parts. */
  async resume(): Promise<void> {
    const pending = this.#pending;
    if (!pending || this.#running) return;
    const { id, source, options, onSent } = pending;
    await this.#run(async (signal, show) => {
      const report = (part: number) => {
        pending.part = part;
        show({ kind: 'uploading', part });
      };
      report(pending.part);
      try {
        const media = await uploadChatVideo(pending, {
          signal,
          onProgress: report,
          onFinishing: () => show({ kind: 'finishing', part: 1 }),
        });
        this.#pending = undefined;
        sendUploadedVideo(this.chatId, { id, media, ...options });
        onSent();
        letGoOf(source);
      } catch (error) {
        if (!signal.aborted && !isUploadRefused(error)) {
          return { kind: 'paused', part: pending.part };
        }
        // The upload may have reached the server only after its cancellation.
        if (pending.isCancelled) abandonVideoUpload(id);
        if (!signal.aborted) {
          this.cancel();
          toast(errText(error), 'err');
        }
      }
      return null;
    });
  }

  cancel(): void {
    const pending = this.#pending;
    if (pending) {
      pending.isCancelled = true;
      abandonVideoUpload(pending.id);
    }
    this.stop();
  }

  /** Stops without telling the server, which keeps the uploaded parts. */
  stop(): void {
    this.#running?.abort();
    this.#running = undefined;
    if (this.#pending) letGoOf(this.#pending.source);
    this.#pending = undefined;
    this.#show(null);
  }

  #show(video: VideoState | null): void {
    this.state.setState({ video });
    if (video) busy.add(this.chatId);
    else busy.delete(this.chatId);
  }

  /** Runs a step that can be aborted. Its state is ignored after that. */
  async #run(
    work: (signal: AbortSignal, show: (state: VideoState) => void) => Promise<VideoState | null>,
  ): Promise<void> {
    const control = new AbortController();
    this.#running = control;
    const isCurrent = () => this.#running === control;
    const outcome = await work(control.signal, (state) => {
      if (isCurrent()) this.#show(state);
    });
    if (!isCurrent()) return;
    this.#running = undefined;
    this.#show(outcome);
  }

  async #sendWhole(
    video: PickedVideo,
    { options, onSent }: Sending,
    signal: AbortSignal,
    show: (state: VideoState) => void,
  ): Promise<void> {
    try {
      const prepared = await prepareChatVideo(video, {
        signal,
        onProgress: (part) => show({ kind: 'preparing', part }),
      });
      if (!prepared) return;
      if (prepared.size > CHAT_VIDEO_MAX_BYTES) {
        releasePreparedVideo(prepared);
        toast(t('chat.theVideoIsLargerThan95MbId'), 'err');
        return;
      }
      const uri = await stageOutgoingVideo(prepared, signal);
      if (!uri) return;
      const { mime, w, h, duration } = prepared;
      sendMedia(this.chatId, { kind: 'video', uri, mime, media: { w, h, duration }, ...options });
      onSent();
    } catch {
      if (!signal.aborted) toast(t('media.compressionFailed'), 'err');
    }
  }
}

/** Deletes the device's copy of the picked video, which can be large. */
const letGoOf = ({ uri }: { uri: string }) => removeCacheFiles([uri]);

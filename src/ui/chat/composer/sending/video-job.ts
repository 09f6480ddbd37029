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
import type { PickedVideo } from '@/platform/photo-picker';
import { askBeforeClosing } from '@/platform/sqlite-tabs';
import type { SendOptions } from '../draft';

const GIB = 1024 ** 3;

/** What is being done about a video. Copying one that goes as it is takes a moment. */
export type VideoState =
  | { kind: 'copying' }
  | { kind: 'preparing' | 'uploading' | 'paused' | 'finishing'; part: number };

/** What a video is sent with, settled when it was picked. */
export interface Sending {
  options: SendOptions;
  /** The message is on its way. */
  onSent: () => void;
}

interface PendingVideoUpload extends ChatVideoUpload, Sending {
  /** The part that the server has. */
  part: number;
  isCancelled: boolean;
}

/** Chats with a video that would go with the page. */
const busy = new Set<string>();
askBeforeClosing(() => busy.size > 0);

/**
 * Brings videos on their way, one at a time: a small one is made fit and handed to the store, a large one goes up in
 * parts first. An upload that breaks off waits until it is resumed or cancelled.
 */
export class VideoJob {
  readonly state = createStore<{ video: VideoState | null }>(() => ({ video: null }));
  /** What works now. */
  #running: AbortController | undefined;
  #pending: PendingVideoUpload | undefined;

  constructor(private readonly chatId: string) {}

  /** Nothing happens while another video is being dealt with. */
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

  /** Sends the large video that waits, or what the server lacks of it. */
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
        // The server may have taken it up only after it was told to forget it.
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

  /** Ends without a word to the server, which keeps what it has. */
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

  /** Does something that can be called off; what it shows counts only until then. */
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

/** The device has made a copy of what was picked; a video takes much room. */
const letGoOf = ({ uri }: { uri: string }) => removeCacheFiles([uri]);

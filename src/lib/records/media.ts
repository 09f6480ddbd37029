/*
 * Types uploading media, listing a chat's files and archiving them, and the figures for its
 * storage. A file goes up in one request through `POST /media`, or a video in parts: open the
 * upload with its id, send the parts, then complete it. `RetentionRecord` is shared by the file
 * pages, the storage answer and the storage details inside it. `mediaAnswers` leaves out calls
 * answered with `Done` and has empty entries where the shape depends on the case.
 */
import type { Done } from './contract';
import type { Incomplete } from './incomplete';
import type { MessageMediaRecord, MessageRecord } from './message';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

export interface UploadedFileAnswer {
  key: string;
  size: number;
}

/** A custom emoji's picture. */
export interface UploadedEmojiAnswer {
  id: string;
  url: string;
}

/** A video that is uploaded in parts: the parts received so far, or the finished file. */
export type ChatVideoUploadRecord =
  | { state: 'uploading'; uploaded_parts: number[]; part_size: number; parts: number }
  | ({ state: 'complete' } & Required<Pick<MessageMediaRecord, 'key' | 'size' | 'video_state'>>);

export interface RetentionRecord {
  storage_v2?: boolean;
  ttl_days?: number | null;
  /** Null means no end. */
  retention_days?: number | null;
}

export interface FileItemRecord {
  id: string;
  kind: 'image' | 'video' | 'voice' | 'file';
  url: string;
  thumb?: string;
  name?: string;
  mime?: string;
  size: number;
  created_at: number;
  seq: number;
  private: boolean;
  private_thread?: string;
  archived: boolean;
  /** When the server deletes it; null means never. */
  expires_at?: number | null;
  /** Until when the original size is available. */
  original_until?: number | null;
}

/** One page of a tab: messages for links, files for all others. */
export interface FilesPageRecord<
  File = FileItemRecord,
  Message = MessageRecord,
> extends RetentionRecord {
  files?: File[];
  messages?: Message[];
  /**
   * Absent when there is no further page to ask for. The query's only field for paging is
   * `before`.
   */
  next?: number;
  can_archive?: boolean;
}

export interface ChatStorageRecord extends RetentionRecord {
  storage?:
    | (RetentionRecord & {
        used: number;
        free: number;
        /**
         * In dollars, like the other amounts here, while the earnings records use cents. Mixing
         * the two is wrong by a factor of 100.
         */
        price_gb_month_usd: Dollars;
        monthly_usd: Dollars;
      })
    | null;
  wallet?: { balance: Dollars } | null;
}

/** What the server still has of a message's file. */
export interface FileStatusRecord {
  id?: string;
  size?: number;
  archived?: boolean;
  original_available?: boolean;
  /**
   * Optional but not nullable, unlike the field of the same name in `FileItemRecord`.
   */
  original_until?: number;
}

export interface MessageFileAnswer {
  file?: FileStatusRecord | null;
}

export interface MediaCalls {
  'POST /media': {
    query: {
      kind: 'image' | 'video' | 'voice' | 'file' | 'avatar' | 'emoji';
      chat?: string;
      private?: '1';
      upload_id?: string;
      name?: string;
      thumb?: '1';
      parent?: string;
      target?: string;
    };
    /**
     * The two answers have no field in common and no tag, so test for `key` or `url` to tell them
     * apart. That is also why the table's entry is empty.
     */
    answer: UploadedFileAnswer | UploadedEmojiAnswer;
    repeat: 'with its id';
  };
  'POST /media/uploads': {
    body: {
      id: string;
      chat: string;
      size: number;
      type: 'video/mp4' | 'video/quicktime' | 'video/webm';
      name?: string;
      private: boolean;
    };
    /**
     * Either state is possible, so check `state` first. If `parts` is 3 and `uploaded_parts` has
     * two different entries, one part is still to be sent.
     */
    answer: ChatVideoUploadRecord;
    repeat: 'with its id';
  };
  'PUT /media/uploads/:id/parts/:n': { answer: Done; repeat: 'freely' };
  'POST /media/uploads/:id/complete': { answer: ChatVideoUploadRecord; repeat: 'freely' };
  'DELETE /media/uploads/:id': { answer: Done; repeat: 'freely' };
  'GET /chats/:id/files': {
    query: { type: 'voice' | 'media' | 'docs' | 'links' | 'archived'; before?: number };
    answer: FilesPageRecord<Incomplete<FileItemRecord>, Incomplete<MessageRecord>>;
  };
  'GET /chats/:id/storage': { answer: ChatStorageRecord };
  'POST /chats/:id/files/:file/archive': {
    /**
     * Holds the wanted state and isn't a toggle, so a repeated request asks for the same result.
     */
    body: { archived: boolean };
    answer: Done;
    repeat: 'until answered';
  };
  'GET /chats/:id/messages/:seq/file': { answer: MessageFileAnswer };
  'POST /chats/:id/messages/:seq/archive': {
    /**
     * Does the same as the call above but finds the file through its message's `seq`, which works
     * without a file id.
     */
    body: { archived: boolean };
    answer: Done;
    repeat: 'until answered';
  };
}

/**
 * Spread into `storageNeeds` twice, for the answer itself and for the nested `storage`, because
 * both carry these fields. `retention_days` isn't covered, so its absence has to be handled where
 * it is read.
 */
const retentionNeeds = { ttl_days: ['perhaps', 'number'] } satisfies Need<RetentionRecord>;

const storageNeeds = {
  ...retentionNeeds,
  storage: [
    'perhaps',
    {
      ...retentionNeeds,
      used: 'number',
      free: 'number',
      price_gb_month_usd: 'number',
      monthly_usd: 'number',
    },
  ],
  wallet: ['perhaps', { balance: 'number' }],
} satisfies Need<ChatStorageRecord>;

export const mediaAnswers = {
  'POST /media': {},
  'POST /media/uploads': {},
  'POST /media/uploads/:id/complete': {},
  'GET /chats/:id/files': retentionNeeds,
  'GET /chats/:id/storage': storageNeeds,
  'GET /chats/:id/messages/:seq/file': { file: ['perhaps', {}] },
} satisfies Needs<MediaCalls>;

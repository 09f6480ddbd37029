import type { Need, Needs } from './needs';
/** A group's data on the server. */
export interface StorageGroupRecord {
  chat_id: string;
  title: string;
  /** Days until attachments are deleted; null or absent means never. */
  retention_days?: number | null;
  media_bytes?: number | null;
  message_count?: number | null;
  file_count?: number | null;
  original_bytes?: number | null;
  small_bytes?: number | null;
}

/** Whether attachments can be deleted by hand: no, only as a preview, or yes. */
export type StorageMode = 'off' | 'dry' | 'on';

export interface StorageListAnswer {
  groups: StorageGroupRecord[];
  page?: number | null;
  has_more: boolean;
  storage_v2?: StorageMode;
}

/** What a cleanup would delete. */
export interface StoragePreviewRecord {
  file_count: number;
  bytes: number;
}

/** What one batch of a cleanup has done. */
export interface PurgeBatchRecord {
  /** Files that it took on, at most 30. */
  claimed: number;
  /** Files that are deleted. */
  completed: number;
  /** Files left to the server's own cleanup. */
  pending: number;
  has_more: boolean;
}

export interface StorageCalls {
  'GET /admin/storage': {
    query: {
      page: number;
      limit: number;
      sort: 'title' | 'messages' | 'media' | 'files' | 'original' | 'small';
      direction: 'asc' | 'desc';
    };
    answer: StorageListAnswer;
  };
  'PUT /admin/storage/:id/retention': {
    body: { retention_days: null | number };
    answer: { retention_days?: number | null };
    repeat: 'until answered';
  };
  'POST /admin/storage/purge': {
    body: { chat_id: string; before: number; confirm: string; dry: boolean };
    answer: StoragePreviewRecord | PurgeBatchRecord;
    repeat: 'freely';
  };
}

const storageGroupNeeds = {
  chat_id: 'text',
  title: 'text',
  retention_days: ['perhaps', 'number'],
  message_count: ['perhaps', 'number'],
  file_count: ['perhaps', 'number'],
  original_bytes: ['perhaps', 'number'],
  small_bytes: ['perhaps', 'number'],
  media_bytes: ['perhaps', 'number'],
} satisfies Need<StorageGroupRecord>;

const storageListNeeds = {
  groups: [storageGroupNeeds],
  page: ['perhaps', 'number'],
} satisfies Need<StorageListAnswer>;

export const storageAnswers = {
  'GET /admin/storage': storageListNeeds,
  'PUT /admin/storage/:id/retention': {},
  'POST /admin/storage/purge': {},
} satisfies Needs<StorageCalls>;

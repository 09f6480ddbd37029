export interface HubEventRecord {
  type: string;
  [field: string]: unknown;
}

export interface ChatSocketEventRecord {
  type: string;
  [field: string]: unknown;
}

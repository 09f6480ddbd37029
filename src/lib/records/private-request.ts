export interface RequestMessageRecord {
  id: string;
  text: string;
  position: number;
  created_at: number;
  hidden: boolean;
}

export interface PrivateRequestRecord {
  id: string;
  student: { id: string; name: string; avatar: string | null };
  student_id: string;
  parent_chat_id: string;
  parent_title: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  held: boolean;
  note: string;
  messages: RequestMessageRecord[];
  created_at: number;
  decided_at?: number;
  support_chat_id?: string;
}

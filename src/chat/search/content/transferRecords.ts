import type { LocalMessage } from '@/model';
import { readActionRecord } from './actionRecord';

const STATES = ['pending', 'received', 'rejected', 'expired'] as const;

export type ChatTransferStatus = (typeof STATES)[number];

export interface ChatTransferAction {
  id: string;
  /** Cents. */
  amount: number;
  note: string;
  /** Who pays. */
  transferRoleId: string;
  receiverRoleId: string;
  status: ChatTransferStatus;
  /** 0 when it is not known. */
  transferTime: number;
  responseTime?: number;
}

export interface ChatTransferRecord {
  /** The first one about the transfer. */
  message: LocalMessage;
  action: ChatTransferAction;
  actionUpdatedAt: number;
}

export function parseChatTransferAction(content: string): ChatTransferAction | undefined {
  const { type, text, number } = readActionRecord({ content });
  const id = text('id');
  const amount = number('amount');
  const status = STATES.find((state) => state === text('status'));
  if (type !== 'transfer' || !id || amount === undefined || !status) return undefined;
  return {
    id,
    amount,
    note: text('note'),
    transferRoleId: text('transferRoleId'),
    receiverRoleId: text('receiverRoleId'),
    status,
    transferTime: number('transferTime') ?? 0,
    responseTime: number('responseTime'),
  };
}

const isSettled = ({ status }: ChatTransferAction): boolean => status !== 'pending';

/** Money that was taken or returned never waits again, whatever comes late. */
function isNews(record: ChatTransferRecord, action: ChatTransferAction, at: number): boolean {
  if (isSettled(action) !== isSettled(record.action)) return isSettled(action);
  return at >= record.actionUpdatedAt;
}

const merge = (known: ChatTransferAction, news: ChatTransferAction): ChatTransferAction => ({
  ...news,
  note: news.note || known.note,
  transferRoleId: news.transferRoleId || known.transferRoleId,
  receiverRoleId: news.receiverRoleId || known.receiverRoleId,
  transferTime: news.transferTime || known.transferTime,
  responseTime: news.responseTime ?? known.responseTime,
});

export const getTransferTime = ({ action, message }: ChatTransferRecord): number =>
  action.transferTime || message.createdAt;

/** One entry for each transfer with where it stands, newest first. */
export function getChatTransferRecords(messages: LocalMessage[]): ChatTransferRecord[] {
  const records = new Map<string, ChatTransferRecord>();
  for (const message of [...messages].sort((a, b) => a.createdAt - b.createdAt)) {
    const action = parseChatTransferAction(message.content);
    if (!action) continue;
    const known = records.get(action.id);
    if (!known) {
      records.set(action.id, { message, action, actionUpdatedAt: message.createdAt });
    } else if (isNews(known, action, message.createdAt)) {
      known.action = merge(known.action, action);
      known.actionUpdatedAt = message.createdAt;
    }
  }
  return [...records.values()].sort((a, b) => getTransferTime(b) - getTransferTime(a));
}

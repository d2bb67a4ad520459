import type { LocalMessage } from '@/model';
import { createMessageFieldGetters } from './contentFields';

const MONEY_TRANSFER_STATUSES = ['pending', 'received', 'rejected', 'expired'] as const;

export type MoneyTransferStatus = (typeof MONEY_TRANSFER_STATUSES)[number];

export interface ChatTransferAction {
  id: string;
  /** The amount in cents. */
  amount: number;
  note: string;
  /** Id of the person who has paid. */
  transferRoleId: string;
  receiverRoleId: string;
  status: MoneyTransferStatus;
  /** The time of the transfer, or 0 if the time is unknown. */
  transferTime: number;
  responseTime?: number;
}

export interface ChatTransferRecord {
  /**
   * The message with which the transfer began. Later messages only change the status of the
   * transfer.
   */
  message: LocalMessage;
  action: ChatTransferAction;
  actionUpdatedAt: number;
}

export function parseChatTransferAction(content: string): ChatTransferAction | undefined {
  const { type, getText, getNumber } = createMessageFieldGetters({ content });
  const id = getText('id');
  const amount = getNumber('amount');
  const status = MONEY_TRANSFER_STATUSES.find((state) => state === getText('status'));
  if (type !== 'transfer' || !id || amount === undefined || !status) return undefined;
  return {
    id,
    amount,
    note: getText('note'),
    transferRoleId: getText('transferRoleId'),
    receiverRoleId: getText('receiverRoleId'),
    status,
    transferTime: getNumber('transferTime') ?? 0,
    responseTime: getNumber('responseTime'),
  };
}

const isMoneyTransferNoLongerPending = ({ status }: ChatTransferAction): boolean =>
  status !== 'pending';

/**
 * Whether the action must replace the recorded action of the same transfer. A completed transfer
 * never becomes pending again, even if the pending status comes from a later message.
 */
function isRecordOutdated(
  record: ChatTransferRecord,
  action: ChatTransferAction,
  updatedAt: number,
): boolean {
  if (isMoneyTransferNoLongerPending(action) !== isMoneyTransferNoLongerPending(record.action))
    return isMoneyTransferNoLongerPending(action);
  return updatedAt >= record.actionUpdatedAt;
}

const mergeTransferActions = (
  known: ChatTransferAction,
  newer: ChatTransferAction,
): ChatTransferAction => ({
  ...newer,
  note: newer.note || known.note,
  transferRoleId: newer.transferRoleId || known.transferRoleId,
  receiverRoleId: newer.receiverRoleId || known.receiverRoleId,
  transferTime: newer.transferTime || known.transferTime,
  responseTime: newer.responseTime ?? known.responseTime,
});

export const getTransferTime = ({ action, message }: ChatTransferRecord): number =>
  action.transferTime || message.createdAt;

/** Returns the transfers in a chat with their current status, newest first. */
export function getChatTransferRecords(messages: LocalMessage[]): ChatTransferRecord[] {
  const records = new Map<string, ChatTransferRecord>();
  for (const message of [...messages].sort((a, b) => a.createdAt - b.createdAt)) {
    const action = parseChatTransferAction(message.content);
    if (!action) continue;
    const known = records.get(action.id);
    if (!known) {
      records.set(action.id, { message, action, actionUpdatedAt: message.createdAt });
    } else if (isRecordOutdated(known, action, message.createdAt)) {
      known.action = mergeTransferActions(known.action, action);
      known.actionUpdatedAt = message.createdAt;
    }
  }
  return [...records.values()].sort((a, b) => getTransferTime(b) - getTransferTime(a));
}

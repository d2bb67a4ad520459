import { MessageType } from '@/ai';
import type { AssetsDetail } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';
import { accountAtom, getContacts, store, transferParamsAtom } from '@/core/state';
import { validateSendMessage } from '../sending/sendMessage';
import { sendMoneyMessage, settleRoleMoney } from './moneyMessages';

/** The same transfer, or the same answer to one, never goes out twice. */
const sentKeysAtom = accountAtom<string[]>([]);

/** Nothing is waited for, since until it is sent a transfer is in memory only. */
const getKnownBalance = (): number | undefined =>
  queryClient.getQueryData<AssetsDetail>([queryKeys.assets])?.asset.balance;

/** Sends a transfer to its role, or the answer to one of the role's. */
export function takeTransfer(): void {
  const params = store.get(transferParamsAtom);
  if (!params) return;
  const { transferAction, updatedOriginalMessage: answered, skipServerSync } = params;
  const { id, receiverRoleId, transferRoleId } = transferAction;
  const role = getContacts().find((one) => [receiverRoleId, transferRoleId].includes(one.id));
  if (!role) return;
  store.set(transferParamsAtom, null);
  const key = `${id}:${answered?.id ?? 'send'}`;
  if (store.get(sentKeysAtom).includes(key)) return;
  store.set(sentKeysAtom, (keys) => [...keys, key]);

  if (!skipServerSync && validateSendMessage(getKnownBalance())) {
    sendMoneyMessage(role.id, transferAction, MessageType.Transfer);
  }
  if (answered) settleRoleMoney(role.id, 'pendingTransferMessages', answered, skipServerSync);
}

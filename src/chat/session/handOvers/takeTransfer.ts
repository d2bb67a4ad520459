import { MessageType } from '@/ai';
import { QUIETLY } from '@/core/api';
import { getAssets } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';
import { store, transferParamsAtom } from '@/core/state';
import { validateSendMessage } from '../sending/sendMessage';
import { sendMoneyMessage, settleRoleMoney } from './moneyMessages';
import type { Receiver } from './types';

/** How long money waits for the word that the user can pay for its message. */
const PATIENCE = 3000;

const readBalance = (): Promise<number | undefined> =>
  new Promise((resolve) => {
    const timer = setTimeout(resolve, PATIENCE, undefined);
    const asked = queryClient.ensureQueryData({
      queryKey: [queryKeys.assets],
      queryFn: () => getAssets(QUIETLY),
    });
    asked
      .then(
        ({ asset }) => resolve(asset.balance),
        () => resolve(undefined),
      )
      .finally(() => clearTimeout(timer));
  });

/** Sends a transfer, or the answer to one of the role's, if it belongs to this chat. */
export async function takeTransfer(receiver: Receiver): Promise<void> {
  const { chat } = receiver;
  const params = store.get(transferParamsAtom);
  if (!params) return;
  const { transferAction, updatedOriginalMessage: answered, skipServerSync } = params;
  const { id, receiverRoleId, transferRoleId } = transferAction;
  if (![receiverRoleId, transferRoleId].includes(chat.chatId)) return;
  store.set(transferParamsAtom, null);
  const key = `${id}:${answered?.id ?? 'send'}`;
  if (key === chat.lastTransferKey) return;
  chat.lastTransferKey = key;

  if (answered) settleRoleMoney(chat, 'pendingTransferMessages', answered, skipServerSync);
  if (skipServerSync || !validateSendMessage(await readBalance())) return;
  sendMoneyMessage(receiver, transferAction, MessageType.Transfer);
}

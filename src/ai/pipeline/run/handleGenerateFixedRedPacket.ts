import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { fixedRedPacketTriggerAtom, store } from '@/core/state';
import { injectRedPacketAction } from '../../red-packets';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { withMessageIds } from '../delivery/replyMessageIds';
import { updateListStateForMessage } from '../delivery/listState';
import { storeReply } from '../delivery/storeReply';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import { createReplyEffects } from '../effects/replyEffects';
import type { ReplyInput } from '../types';
import { getChatReplies } from './ChatReplies';

/** Has a role send the red packet that a campaign has for every user, once. */
export async function handleGenerateFixedRedPacket(
  { contact, messages: shown, profile, syncMultipleMessages }: ReplyInput,
  activityId: string,
): Promise<void> {
  if (!contact) return;
  const signal = getSessionSignal();
  const { id, name, blockedByUser = false } = contact;
  const redPacketResult = await injectRedPacketAction(
    [],
    activityId,
    id,
    name || '联系人',
    'fixed',
  );
  if (signal.aborted) return;
  if (redPacketResult.activityNotFound) {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  const triggerRecord = { triggedRedPacketActivityId: activityId, turns: 0 };
  if (redPacketResult.redPacketMaxClaimLimitReached) {
    store.set(fixedRedPacketTriggerAtom, { ...triggerRecord, redPacketMaxClaimLimitReached: true });
  }

  const chat = getChatReplies(id);
  // The server issues the same packet again if the app was closed before it was stored. The message
  // id comes from the packet, so there is only one message.
  const actions = withMessageIds(redPacketResult.actions, redPacketResult.actions[0]?.id);
  const messages = transformActionsForUiMessages(
    blockedByUser,
    actions,
    undefined,
    chat.getLastMessageTime(shown),
  );
  const [message] = messages;
  if (!message) return;
  chat.lastMessageTime = message.createdAt;
  await storeReply(id, messages);
  if (signal.aborted) return;
  void syncMultipleMessages(messages);
  updatePendingMessages(id, 'add', messages);
  chat.showMessage(message);
  updateListStateForMessage(message, id, profile.id);
  createReplyEffects(id).handleMessageActions(actions, contact);
  store.set(fixedRedPacketTriggerAtom, (trigger) => ({ ...trigger, ...triggerRecord }));
}

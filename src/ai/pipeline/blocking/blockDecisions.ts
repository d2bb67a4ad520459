import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, configAtom, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { parseUserMessageContent } from '../delivery/parseUserMessageContent';
import { assignIdsToReplyMessages } from '../delivery/replyMessageIds';
import { createReplyMessages } from '../run/createReplyMessages';
import { formatMessagesAsLines, getMessagesKnownToRole } from '../run/messagesKnownToRole';
import type { ReplyContext } from '../run/replyContext';
import { markUserBlockedByRole, markUserUnblockedByRole } from './blockedState';
import { getUnblockDecision, type UnblockDecision } from './unblockDecision';

export function markUserBlockedByRoleAndShowToast(contactId: string): void {
  sensorTrack.view('blocked_by_role');
  void markUserBlockedByRole(contactId);
  toast(i18n.t('对方已将你拉黑'));
}

/**
 * Lets the role decide whether to unblock the user, and applies the decision. Resolves to the
 * role's messages, which the caller must deliver. Rejects if the reply was cancelled.
 */
export async function runUnblockDecision(context: ReplyContext): Promise<LocalMessage[]> {
  const { askModel, attempt, chat, contact } = context;
  const messages = getMessagesKnownToRole(context);
  const question = messages.findLast(({ role }) => role === 'user');
  if (!question) return [];
  chat.screens.markRead();
  const decision = await attempt.rejectIfCancelled(
    getUnblockDecision(
      contact,
      parseUserMessageContent(question.content),
      formatMessagesAsLines(messages),
      atomStore.get(configAtom),
      askModel,
    ),
  );
  return applyUnblockDecision(context, decision);
}

function applyUnblockDecision(
  { contact, options, question, recentMessages }: ReplyContext,
  { action, message, status }: UnblockDecision,
): LocalMessage[] {
  if (action === 'keep_blocked') return [];
  if (status) updateRole(contact.id, { status });
  if (action === 'change_status') return [];

  // This is an optimistic update, so do not wait for the server. If the server refuses it, the user
  // is blocked again and sees an error, but the role's message stays in the chat.
  void markUserUnblockedByRole(contact.id);
  toast.success(i18n.t('对方已解除拉黑，可以正常聊天了！'));
  if (!message) return [];
  // If this reply replaces an earlier one, the earlier message already has the id that is derived
  // from the question, so use a random id.
  const idSource = options.replaces ? undefined : question.id;
  const actions = assignIdsToReplyMessages([{ type: 'text', content: message }], idSource);
  return createReplyMessages(contact, actions, recentMessages);
}

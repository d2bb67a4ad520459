import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, configAtom, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { assignIdsToReplyMessages } from '../delivery/replyMessageIds';
import { parseUserMessageContent } from '../delivery/parseUserMessageContent';
import { createReplyMessages } from '../run/createReplyMessages';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { markUserBlockedByRole, markUserUnblockedByRole } from './blockedState';
import { getUnblockDecision, type UnblockDecision } from './unblockDecision';

export function markUserBlockedByRoleAndShowToast(contactId: string): void {
  sensorTrack.view('blocked_by_role');
  void markUserBlockedByRole(contactId);
  toast(i18n.t('对方已将你拉黑'));
}

/**
 * Lets the role decide whether to unblock the user, and resolves to the role's messages. Rejects if
 * the reply was cancelled.
 */
export async function runUnblockDecision(context: ReplyContext): Promise<LocalMessage[]> {
  const { attempt, contact, recentMessages } = context;
  const question = recentMessages.findLast(({ role }) => role === 'user');
  if (!question) return [];
  attempt.chat.screens.markRead();
  const decision = await attempt.rejectIfCancelled(askModelWhetherToUnblock(context, question));
  switch (decision.action) {
    case 'keep_blocked':
      return [];
    case 'change_status':
      updateRoleStatus(contact.id, decision);
      return [];
    case 'unblock_and_reply':
      updateRoleStatus(contact.id, decision);
      // This is an optimistic update, so do not wait for the server. If the server refuses it, the
      // user is blocked again and sees an error, but the role's message stays in the chat.
      void markUserUnblockedByRole(contact.id);
      toast.success(i18n.t('对方已解除拉黑，可以正常聊天了！'));
      return createRoleMessageToUnblockedUser(context, question.id, decision.message);
  }
}

function updateRoleStatus(contactId: string, { status }: UnblockDecision): void {
  if (status) updateRole(contactId, { status });
}

function askModelWhetherToUnblock(
  context: ReplyContext,
  question: LocalMessage,
): Promise<UnblockDecision> {
  const knownMessages = getMessagesKnownToRole(context);
  // If the user's message is an image, use its description from `knownMessages`, because the model
  // cannot see images.
  const { content } = knownMessages.find(({ id }) => id === question.id) ?? question;
  const questionText = parseUserMessageContent(content);
  const history = formatMessagesAsLines(knownMessages);
  const config = atomStore.get(configAtom);
  return getUnblockDecision(context.contact, questionText, history, config, context.askModel);
}

function createRoleMessageToUnblockedUser(
  { contact, recentMessages, options }: ReplyContext,
  questionId: string,
  content: string | undefined,
): LocalMessage[] {
  if (!content) return [];
  // The id of a new message is usually derived from `questionId`. If this reply replaces an earlier
  // reply, the earlier reply already has that id, so use a random id.
  const source = options.replaces ? undefined : questionId;
  const actions = assignIdsToReplyMessages([{ type: 'text', content }], source);
  return createReplyMessages(contact, actions, recentMessages);
}

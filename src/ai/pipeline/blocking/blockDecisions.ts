import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { configAtom, store, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { addMessageIds } from '../delivery/replyMessageIds';
import { parseUserMessageContent } from '../delivery/parseUserMessageContent';
import {
  formatMessagesAsLines,
  getMessagesKnownToRole,
  type ReplyContext,
} from '../run/replyContext';
import { markUserBlocked, markUserUnblocked } from './blockedState';
import { getUnblockDecision } from './unblockDecision';

/** Marks the user as blocked by a role, and shows a toast. */
export function letRoleBlockUser(contactId: string): void {
  sensorTrack.view('blocked_by_role');
  void markUserBlocked(contactId);
  toast(i18n.t('对方已将你拉黑'));
}

/**
 * Asks the model whether a role that has blocked the user now unblocks the user, in response to the
 * user's last message. Resolves to the role's messages, or to an empty list if the role writes
 * nothing. Rejects if the reply has become unwanted.
 */
export async function runUnblockDecision(context: ReplyContext): Promise<LocalMessage[]> {
  const { run, contact, recentMessages, askModel, options } = context;
  const question = recentMessages.findLast(({ role }) => role === 'user');
  if (!question) return [];
  run.chat.markRead();
  const knownMessages = getMessagesKnownToRole(context);
  const { content } = knownMessages.find(({ id }) => id === question.id) ?? question;
  const { action, status, message } = await run.rejectIfUnwanted(
    getUnblockDecision(
      contact,
      parseUserMessageContent(content),
      formatMessagesAsLines(knownMessages),
      store.get(configAtom),
      askModel,
    ),
  );
  if (action === 'keep_blocked') return [];
  if (status) updateRole(contact.id, { status });
  if (action === 'change_status') return [];

  void markUserUnblocked(contact.id);
  toast.success(i18n.t('对方已解除拉黑，可以正常聊天了！'));
  if (!message) return [];
  // The message's id is derived from the question. If this reply replaces an earlier one, use a
  // random id instead, because the earlier reply is still stored under the derived id.
  const source = options.replaces ? undefined : question.id;
  return transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    addMessageIds([{ type: 'text', content: message }], source),
    undefined,
    run.chat.getLastMessageTime(recentMessages),
  );
}

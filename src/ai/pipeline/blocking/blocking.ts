import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { changeRole, configAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { withMessageIds } from '../delivery/answerIds';
import { parseUserMessageContent } from '../delivery/parseUserMessageContent';
import { getKnownMessages, toLines, type ReplyContext } from '../run/replyContext';
import { roleBlocksUser, roleUnblocksUser } from './blockedState';
import { getUnblockDecision } from './unblockDecision';

/** The role has had enough of the user. */
export function blockUser(contactId: string): void {
  sensorTrack.view('blocked_by_role');
  void roleBlocksUser(contactId);
  toast(i18n.t('对方已将你拉黑'));
}

/**
 * Has a role that blocks the user read the last message and decide whether to forgive. Resolves to
 * what the role says if it does.
 */
export async function runUnblockDecision(context: ReplyContext): Promise<LocalMessage[]> {
  const { run, contact, window, askModel, options } = context;
  const asked = window.findLast(({ role }) => role === 'user');
  if (!asked) return [];
  run.chat.markRead();
  const known = getKnownMessages(context);
  const { content } = known.find(({ id }) => id === asked.id) ?? asked;
  const { action, status, message } = await run.rejectIfOver(
    getUnblockDecision(
      contact,
      parseUserMessageContent(content),
      toLines(known),
      store.get(configAtom),
      askModel,
    ),
  );
  if (action === 'keep_blocked') return [];
  if (status) changeRole(contact.id, { status });
  if (action === 'change_status') return [];

  void roleUnblocksUser(contact.id);
  toast.success(i18n.t('对方已解除拉黑，可以正常聊天了！'));
  if (!message) return [];
  // A reply that replaces an earlier one needs other ids.
  const source = options.replaces ? undefined : asked.id;
  return transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    withMessageIds([{ type: 'text', content: message }], source),
    undefined,
    run.chat.getLastTime(window),
  );
}

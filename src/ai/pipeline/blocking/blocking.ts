import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { changeRole, configAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { withMessageIds } from '../delivery/answerIds';
import { parseUserMessageContent } from '../delivery/parseUserMessageContent';
import type { ReplyRun } from '../run/ReplyRun';
import { tellChat, toLines } from '../run/tellChat';
import { roleBlocksUser, roleUnblocksUser } from './blockedState';
import { getUnblockDecision } from './unblockDecision';

/** The role has had enough of the user. */
export function blockUser({ contact }: ReplyRun): void {
  sensorTrack.view('blocked_by_role');
  void roleBlocksUser(contact.id);
  toast(i18n.t('对方已将你拉黑'));
}

/** A role that blocks the user reads the last message, and may forgive. Gives what it then says. */
export async function runUnblockDecision(run: ReplyRun): Promise<LocalMessage[]> {
  const { chat, contact, window, askModel } = run;
  const asked = window.findLast(({ role }) => role === 'user');
  if (!asked) return [];
  chat.markRead();
  const told = tellChat(run);
  const { content } = told.find(({ id }) => id === asked.id) ?? asked;
  const { action, status, message } = await run.during(
    getUnblockDecision(
      contact,
      parseUserMessageContent(content),
      toLines(told),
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
  // An answer that is given anew is another one.
  const source = run.options.replaces ? undefined : asked.id;
  return transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    withMessageIds([{ type: 'text', content: message }], source),
    undefined,
    run.lastTime,
  );
}

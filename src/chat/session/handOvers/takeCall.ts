import { logger } from '@/core/diagnostics';
import { callParamsAtom, getContacts } from '@/core/state';
import type { CallParams } from '@/model';
import { isConnected } from '@/platform/network';
import { isDatabaseInitialized, ownsChats } from '@/store';
import { getChat, type OpenChat } from '../OpenChat';
import { editMessage } from '../sending/editMessages';
import { postToChat } from '../sending/postToChat';
import { takeForKnownRoles } from './takeForKnownRoles';
import {
  forgetCall,
  getUnrememberedCalls,
  keepCall,
  type UnrememberedCall,
} from './unrememberedCalls';

/** Answers whether the server knows the memory; `onStored` is called once this device has it. */
type RememberCall = (chat: OpenChat, call: CallParams, onStored: () => void) => Promise<boolean>;

/**
 * Has a role remember a call. It comes with the chats' screens, since the prompt that it needs would
 * hold up the start of the app.
 */
export let setRememberCall: (remember: RememberCall) => void;
const remembering = new Promise<RememberCall>((resolve) => {
  setRememberCall = resolve;
});

/** Shows calls that have ended. The role remembers one that was answered, and says nothing to it. */
export function takeCall(): void {
  for (const params of takeForKnownRoles(callParamsAtom)) {
    const { contactId, callRecordAction: call } = params;
    const { messages, stored } = postToChat(contactId, [JSON.stringify(call)], {
      owesReply: false,
    });
    if (call.status !== 'connected') continue;
    keepCall({ messageId: messages[0]!.id, params });
    void stored.then(rememberCalls);
  }
}

const inHand = new Set<string>();

/**
 * Sees to the calls that their roles have yet to remember, also those of an earlier start. Without
 * a network they wait: there would be no summary.
 */
export async function rememberCalls(): Promise<void> {
  if (getUnrememberedCalls().length === 0 || !(await isConnected())) return;
  const remember = await remembering;
  // Another tab of the browser may have the chats, and sees to them itself.
  if (!ownsChats() || !isDatabaseInitialized()) return;
  const roleIds = new Set(getContacts().map(({ id }) => id));
  for (const call of getUnrememberedCalls()) {
    if (inHand.has(call.messageId) || !roleIds.has(call.params.contactId)) continue;
    inHand.add(call.messageId);
    void finish(call, remember).finally(() => inHand.delete(call.messageId));
  }
}

async function finish(
  { messageId, params }: UnrememberedCall,
  remember: RememberCall,
): Promise<void> {
  const chat = getChat(params.contactId);
  try {
    const isKnown = await remember(chat, params, () => forgetCall(messageId));
    if (!isKnown || chat.session.aborted) return;
    await editMessage(chat.latest, messageId, { ...params.callRecordAction, memorySynced: true });
  } catch (error) {
    logger.warning('[CallRecord] update memory sync hint failed', error);
  }
}

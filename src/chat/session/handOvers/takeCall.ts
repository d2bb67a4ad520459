import { callParamsAtom } from '@/core/state';
import type { CallParams } from '@/model';
import { getChat, type OpenChat } from '../OpenChat';
import { editMessage } from '../sending/editMessages';
import { postToChat } from '../sending/postToChat';
import { takeForKnownRoles } from './takeForKnownRoles';

type RememberCall = (chat: OpenChat, call: CallParams) => Promise<boolean>;

/**
 * Has a role remember a call. It comes with the chats' screens, since the prompt that it needs would
 * hold up the start of the app.
 */
export let setRememberCall: (remember: RememberCall) => void;
const remembering = new Promise<RememberCall>((resolve) => {
  setRememberCall = resolve;
});

/** Shows calls that have ended. The role remembers one that was answered, and says nothing to it. */
export async function takeCall(): Promise<void> {
  await Promise.all(takeForKnownRoles(callParamsAtom).map(show));
}

async function show(params: CallParams): Promise<void> {
  const { contactId, callRecordAction: call } = params;
  const { messages, stored } = postToChat(contactId, [JSON.stringify(call)], { owesReply: false });
  if (call.status !== 'connected') return;
  const chat = getChat(contactId);
  const remember = await remembering;
  const isRemembered = chat.isSameSession() && (await remember(chat, params));
  if ((await stored) && isRemembered) {
    await editMessage(chat.latest, messages[0]!.id, { ...call, memorySynced: true });
  }
}

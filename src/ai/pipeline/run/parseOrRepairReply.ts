import { atomStore, configAtom } from '@/core/state';
import { aiFixJson } from '../../reply/aiFixJson';
import { parseModelReply } from '../../reply/parseModelReply';
import type { ParsedAiResponse } from '../../reply/replyAction';
import type { ReplyContext } from './replyContext';
import { UNREADABLE_REPLY_ERROR_TEXT } from './replyFailure';

/**
 * Parses a reply from the model. If the JSON is broken, asks a model to repair it. Rejects if the
 * reply contains no message.
 */
export async function parseOrRepairReply(
  text: string,
  { isAsyncTurn }: { isAsyncTurn: boolean },
  { askModel, contact }: Pick<ReplyContext, 'askModel' | 'contact'>,
): Promise<ParsedAiResponse> {
  const format = isAsyncTurn ? 'async-object' : 'action-array';
  const repair = () => aiFixJson(text, atomStore.get(configAtom), format, askModel);
  const reply = await parseModelReply(text, { name: contact.name, repair });
  if (!reply) throw new Error(UNREADABLE_REPLY_ERROR_TEXT);
  return reply;
}

import { configAtom, store } from '@/core/state';
import { aiFixJson } from '../../reply/aiFixJson';
import { formatJson } from '../../reply/formatJson';
import { parseAIResponse } from '../../reply/parseAIResponse';
import type { ParsedAiResponse } from '../../reply/replyAction';
import { UNREADABLE_REPLY } from './replyFailure';
import type { ReplyRun } from './ReplyRun';

const isUsable = ({ messages: [first] }: ParsedAiResponse): boolean =>
  first !== undefined && first.type !== 'format_error';

const readActions = (reply: string): ParsedAiResponse => ({
  messages: formatJson(reply),
  thoughts: [],
  reflection: [],
});

/** What a model answered with. An answer that cannot be read is rewritten by a model, once. */
export async function readReply(
  run: ReplyRun,
  reply: string,
  isAsyncTurn: boolean,
): Promise<ParsedAiResponse> {
  const repair = (shape?: 'async-object') =>
    run.during(aiFixJson(reply, store.get(configAtom), shape));

  let parsed = parseAIResponse(reply);
  if (parsed.messages.length === 0) {
    if (isAsyncTurn) {
      parsed = parseAIResponse(await repair('async-object'));
    } else {
      parsed = readActions(reply);
      if (!isUsable(parsed)) parsed = readActions(await repair());
    }
  }
  if (!isUsable(parsed)) throw new Error(UNREADABLE_REPLY);
  return parsed;
}

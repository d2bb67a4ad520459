import { sensorTrack } from '@/core/analytics';
import { readFailure } from '@/core/api';
import { isInsufficientBalanceError, tellInsufficientBalance } from '@/core/balance';
import { reportError } from '@/core/diagnostics';
import { changeRole } from '@/core/state';
import {
  fetchBotDetail,
  isBotChatForbiddenError,
  isBotNotFoundError,
  pickBotRuntimeFields,
  resolveBotDetailId,
} from '@/roles/contacts';
import { getFailureWords, isDefect } from '../../jobs/getFailureWords';
import { UNKNOWN_FAILURE } from '../../jobs/jobErrors';
import type { ReplyRun } from './ReplyRun';

/** The backend's number for a persona that its content review refuses. */
const PERSONA_REFUSED = 1204;

/** Tells the user what became of the reply, in the place where it can be mended. */
export async function handleFailure(run: ReplyRun, error: Error): Promise<void> {
  const { chat, contact } = run;
  if (run.isOver) {
    run.finish();
    return;
  }
  // A reply that is being shown ends with its last bubble.
  if (!chat.isDisplaying(run.id)) chat.finish(run.id, 'error');

  if (isDefect(error)) reportError(error, { module: 'ai', operation: 'generateReply' });
  if ((await run.options.isAskedAgain?.()) || run.isOutlived) return;
  const message = getFailureWords(error, UNKNOWN_FAILURE);
  if (isInsufficientBalanceError(error)) {
    tellInsufficientBalance();
  } else if (readFailure(error).code === PERSONA_REFUSED) {
    chat.fail({ message, isPersonaRefused: true });
  } else if (isBotChatForbiddenError(error)) {
    await closeChat(run);
  } else if (isBotNotFoundError(error)) {
    changeRole(contact.id, { sourceDeleted: true });
  } else {
    trackFailure(message);
    chat.fail({ message, isRetry: Boolean(run.options.replaces) });
  }
}

const trackFailure = (content: string): void =>
  sensorTrack.view('receive_message_failed', {
    content_info: { content, source: 'backend_api', time: String(Date.now()), type: 'MESSAGE' },
  });

/** The role may not be chatted with; its record on the server says why. */
async function closeChat(run: ReplyRun): Promise<void> {
  const { contact } = run;
  const botId = resolveBotDetailId(contact);
  const bot = botId ? await fetchBotDetail(botId) : undefined;
  if (run.isOutlived) return;
  if (bot && !bot.ok && bot.notFound) changeRole(contact.id, { sourceDeleted: true });
  else
    changeRole(contact.id, { ...(bot?.ok && pickBotRuntimeFields(bot.contact)), canChat: false });
}

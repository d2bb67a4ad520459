import { sensorTrack } from '@/core/analytics';
import { reportError } from '@/core/diagnostics';
import { chargePopupAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  isBotChatForbiddenError,
  isBotNotFoundError,
  pickBotRuntimeFields,
  resolveBotDetailId,
} from '@/roles/contacts';
import { describeFailure, isDefect } from './replyFailure';
import type { ReplyRun } from './ReplyRun';

/** The backend's number for a failure. */
const hasCode = ({ cause }: Error, code: number): boolean =>
  (cause as { code?: unknown } | undefined)?.code === code;

const isBalanceUsedUp = (error: Error): boolean =>
  hasCode(error, 1200) || error.message === 'InsufficientBalance';
const isPersonaRefused = (error: Error): boolean => hasCode(error, 1204);

/** Tells the user what became of the reply, in the place where it can be mended. */
export async function handleFailure(run: ReplyRun, error: Error): Promise<void> {
  const { chat, contact, input } = run;
  if (run.isOutlived) {
    run.finish();
    return;
  }
  // A reply that is being shown ends with its last bubble.
  if (!chat.isDisplaying(run.id)) chat.finish(run.id, 'error');

  if (isDefect(error)) reportError(error, { module: 'ai', operation: 'generateReply' });
  const message = describeFailure(error);
  if (isBalanceUsedUp(error)) {
    store.set(chargePopupAtom, true);
  } else if (isPersonaRefused(error)) {
    chat.fail({ message, isPersonaRefused: true });
  } else if (isBotChatForbiddenError(error)) {
    await closeChat(run);
  } else if (isBotNotFoundError(error)) {
    input.callbacks.updateContact('sourceDeleted', true, contact.id);
  } else if (message) {
    trackFailure(message);
    chat.fail({ message });
  }
}

const trackFailure = (content: string): void =>
  sensorTrack.view('receive_message_failed', {
    content_info: { content, source: 'backend_api', time: String(Date.now()), type: 'MESSAGE' },
  });

/** The role may not be chatted with; its record on the server says why. */
async function closeChat(run: ReplyRun): Promise<void> {
  const { contact, input } = run;
  const { updateContact } = input.callbacks;
  const botId = resolveBotDetailId(contact);
  const bot = botId ? await fetchBotDetail(botId) : undefined;
  if (run.isOutlived) return;
  if (bot && !bot.ok && bot.notFound) {
    updateContact('sourceDeleted', true, contact.id);
    return;
  }
  if (bot?.ok) {
    const fields = Object.entries(pickBotRuntimeFields(bot.contact)) as [keyof Contact, never][];
    for (const [field, value] of fields) updateContact(field, value, contact.id);
  }
  updateContact('canChat', false, contact.id);
}

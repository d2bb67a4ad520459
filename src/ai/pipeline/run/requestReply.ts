import { i18n } from '@/core/i18n';
import { configAtom, getCidByChatId, store } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import {
  isBotVersionConflictError,
  resolveBotTemplateId,
  takeSourceSettings,
} from '@/roles/contacts';
import { BILL_TITLE_SOLO_SEND } from '../../jobs/billTitles';
import type { AiMessage } from '../../jobs/completionJob';
import { resolvePromptMemoryList } from '../../memories';
import { buildChatCompletionRequest } from '../../prompt/chat/buildChatCompletionRequest';
import { buildImmersiveRoleplayRequest } from '../../prompt/immersive/immersivePrompt';
import { getLastMessageType } from '../chatTurn';
import { getOfferedStickers } from '../stickers/replyStickers';
import type { ReplyRun } from './ReplyRun';
import type { ReplyTurn } from './turn';

/** The role as its server record and its memories say it is now. */
async function prepareContact(run: ReplyRun): Promise<Contact> {
  const { contact, input } = run;
  const [prepared, memoryList] = await run.during(
    Promise.all([
      input.callbacks.prepareContactForPrompt?.(),
      // This device may not have seen them yet.
      resolvePromptMemoryList(contact),
    ]),
  );
  const current = prepared?.id === contact.id ? prepared : contact;
  return memoryList ? { ...current, memoryList } : current;
}

function buildRequest(run: ReplyRun, turn: ReplyTurn, contact: Contact): AiMessage[] {
  const { window: messages, extraContext, input } = run;
  const { profile, moments } = input;
  if (run.isImmersive) {
    return buildImmersiveRoleplayRequest({ messages, contact, profile, extraContext });
  }
  return buildChatCompletionRequest({
    ...turn,
    messages,
    contact,
    moments,
    profile,
    remoteStickerListForAI: getOfferedStickers(),
    extraContext,
  }).messages;
}

async function askModel(run: ReplyRun, turn: ReplyTurn, contact: Contact): Promise<string> {
  const { window, input, options, chat } = run;
  const request = buildRequest(run, turn, contact);
  chat.markRead();
  const type = run.isImmersive ? undefined : getLastMessageType(window, ['transfer', 'red_packet']);
  run.consumeBubbleChange();
  const reply = await run.askModel(request, store.get(configAtom), type, {
    botTemplateId: resolveBotTemplateId(contact),
    botSettingVersion: contact.settingVersion,
    billTitle: options.billTitle ?? BILL_TITLE_SOLO_SEND,
    cid: getCidByChatId(contact.id),
    jobId: options.jobId,
    idempotencyKey: options.idempotencyKey ?? run.id,
    onJob(state, jobId) {
      run.jobId = jobId;
      options.onJob?.(state, jobId);
    },
  });
  if (!run.isOutlived) input.callbacks.refetchAssets?.();
  run.check();
  return reply;
}

/** The model's answer, and the role as the model knew it. */
export async function requestReply(
  run: ReplyRun,
  turn: ReplyTurn,
): Promise<{ reply: string; contact: Contact }> {
  const contact = await prepareContact(run);
  try {
    return { reply: await askModel(run, turn, contact), contact };
  } catch (error) {
    const isOutdated = isBotVersionConflictError(error);
    const refreshed = isOutdated ? await takeSourceSettings(run.contact, run) : undefined;
    if (!refreshed) throw error;
    const reply = await askModel(run, turn, refreshed);
    if (refreshed.templateId) toast(i18n.t('该角色已由创作者更新'));
    return { reply, contact: refreshed };
  }
}

import {
  buildSystemInstruction,
  completeActions,
  createReplyEffects,
  getAiJson,
  getFrequencySettings,
  getSegmentedHistoryWindowLength,
  isAwaitingModeration,
  readReply,
  transformMessagesForAI,
  type AiMessage,
  type ReplyAction,
} from '@/ai';
import { resolvePromptMemoryList } from '@/ai/memories';
import { storeProactiveMessages } from '@/ai/proactive';
import { getChatSignal, rejectIfAborted } from '@/core/events';
import {
  activeChatContactIdAtom,
  configAtom,
  getCidByChatId,
  getContacts,
  getTodayBackgroundCount,
  incrementTodayBackgroundCount,
  isImmersiveRoleplayEnabled,
  store,
  updateRole,
} from '@/core/state';
import type { Contact, LocalMessage, UserProfile } from '@/model';
import { createId } from '@/platform/ids';
import {
  defaultMemoryEnhanceSetting,
  fetchSourceBot,
  isBotNotFoundError,
  isBotVersionConflictError,
  resolveBotTemplateId,
  takeSourceSettings,
} from '@/roles/contacts';
import { isDatabaseInitialized, MessageRepository } from '@/store';
import { bringNewestPage } from '@/store/sync';
import { BACKGROUND_MESSAGE_KEYS } from './backgroundTypes';
import { buildBackgroundHistoryContext } from './buildBackgroundHistoryContext';
import { getBackgroundPrompt } from './getBackgroundPrompt';
import { isBackgroundMessageEligible } from './isBackgroundMessageEligible';

/** What a role that writes first needs beside the chats. */
export interface BackgroundContext {
  balance: number;
  profile: UserProfile;
  backgroundPromptExtra: string;
  refetchAssets: () => unknown;
}

export function isDailyLimitReached(): boolean {
  const { backgroundMessageLimit } = store.get(configAtom);
  return backgroundMessageLimit != null && getTodayBackgroundCount() >= backgroundMessageLimit;
}

const isEligible = (contact: Contact): boolean =>
  isBackgroundMessageEligible(contact, store.get(activeChatContactIdAtom));

function pickRole(): Contact | undefined {
  const candidates = getContacts().filter(
    (contact) => isEligible(contact) && !isImmersiveRoleplayEnabled(contact.id),
  );
  return candidates[Math.floor(Math.random() * candidates.length)];
}

/** The role as it is by now, when it may still write. */
const findEligible = (id: string): Contact | undefined =>
  getContacts().find((contact) => contact.id === id && isEligible(contact));

async function readHistory(
  contact: Contact,
  profile: UserProfile,
  signal: AbortSignal,
): Promise<LocalMessage[]> {
  await rejectIfAborted(signal, bringNewestPage(contact.id));
  const total = await rejectIfAborted(signal, MessageRepository.getCount(contact.id));
  const limit = getSegmentedHistoryWindowLength(
    total,
    contact.memoryCount || defaultMemoryEnhanceSetting.memoryCount,
  );
  const messages =
    limit > 0
      ? await rejectIfAborted(signal, MessageRepository.getMessages(contact.id, { limit }))
      : [];
  const checked = messages.filter((message) => !isAwaitingModeration(message));
  return transformMessagesForAI(checked, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });
}

async function buildRequest(
  contact: Contact,
  { profile, backgroundPromptExtra }: BackgroundContext,
  signal: AbortSignal,
): Promise<AiMessage[]> {
  const history = await readHistory(contact, profile, signal);
  const memoryList = await rejectIfAborted(signal, resolvePromptMemoryList(contact));
  const { systemPrompt, supplementalContext } = getBackgroundPrompt({
    contact: memoryList ? { ...contact, memoryList } : contact,
    profile,
  });
  const context = buildBackgroundHistoryContext(
    history,
    contact.name,
    supplementalContext,
    getTodayBackgroundCount(),
  );
  return [
    { role: 'system', content: systemPrompt },
    { role: 'user', content: context },
    ...(backgroundPromptExtra ? [{ role: 'user' as const, content: backgroundPromptExtra }] : []),
    { role: 'user', content: buildSystemInstruction(contact) },
  ];
}

const isUsable = ({ type }: ReplyAction): boolean =>
  BACKGROUND_MESSAGE_KEYS.some((usable) => usable === type);

async function write(id: string, context: BackgroundContext, signal: AbortSignal): Promise<void> {
  const chosen = findEligible(id);
  const request = chosen && (await buildRequest(chosen, context, signal));
  const asked = findEligible(id);
  if (!request || !asked) return;
  const reply = await rejectIfAborted(
    signal,
    getAiJson(request, store.get(configAtom), 'background', {
      botTemplateId: resolveBotTemplateId(asked),
      botSettingVersion: asked.settingVersion,
      cid: getCidByChatId(id),
    }),
  );
  const contact = findEligible(id);
  if (!contact) return;
  if (store.get(configAtom).backgroundMessageLimit != null) incrementTodayBackgroundCount();
  context.refetchAssets();

  const { profile } = context;
  const written =
    (await rejectIfAborted(signal, readReply(reply, { name: contact.name })))?.messages ?? [];
  const actions = completeActions(written.filter(isUsable), contact, profile.id).map((action) => ({
    ...action,
    messageId: createId(),
  }));
  if (actions.length === 0) return;
  createReplyEffects('').handleMessageActions(actions, contact);
  await storeProactiveMessages(
    contact,
    actions.map((action) => ({ id: createId(), content: JSON.stringify(action) })),
    profile.id,
    signal,
  );
}

let isWriting = false;

/** Has one role, drawn by lot, write to the user. A failure costs no more than this message. */
export async function writeFirst(context: BackgroundContext): Promise<void> {
  // The tab that has the chats writes for all tabs, one message after the other.
  if (isWriting || !isDatabaseInitialized()) return;
  if (isDailyLimitReached() || context.balance <= 0) return;
  const contact = pickRole();
  if (!contact) return;
  const signal = getChatSignal(contact.id);
  isWriting = true;
  try {
    await write(contact.id, context, signal).catch(async (error: unknown) => {
      if (!isBotVersionConflictError(error)) throw error;
      const bot = await rejectIfAborted(signal, fetchSourceBot(contact));
      if (takeSourceSettings(contact, bot)) await write(contact.id, context, signal);
    });
  } catch (error) {
    if (!signal.aborted && isBotNotFoundError(error)) {
      updateRole(contact.id, { sourceDeleted: true });
    }
  } finally {
    isWriting = false;
  }
}

import {
  applySettings,
  buildSystemInstruction,
  createReplyEffects,
  getAiJson,
  getFrequencySettings,
  getSegmentedHistoryWindowLength,
  isAwaitingModeration,
  parseModelReply,
  transformMessagesForAI,
  type AiMessage,
  type ReplyAction,
} from '@/ai';
import { resolvePromptMemoryList } from '@/ai/memories';
import { storeProactiveMessages } from '@/ai/proactive';
import { logger } from '@/core/diagnostics';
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
  applySourceSettings,
  defaultMemoryEnhanceSetting,
  fetchSourceBot,
  isBotNotFoundError,
  isBotVersionConflictError,
  resolveBotTemplateId,
} from '@/roles/contacts';
import { isDatabaseInitialized, MessageRepository } from '@/store';
import { fetchNewestPage } from '@/store/sync';
import { BACKGROUND_MESSAGE_KEYS } from './backgroundTypes';
import { buildBackgroundHistoryContext } from './buildBackgroundHistoryContext';
import { getBackgroundPrompt } from './getBackgroundPrompt';
import { isBackgroundMessageEligible } from './isBackgroundMessageEligible';

/** The inputs of `sendBackgroundMessage`, which reads the stored chats itself. */
export interface BackgroundMessageContext {
  balance: number;
  profile: UserProfile;
  /** Additional instructions from the server, which are inserted near the end of the prompt. */
  backgroundPromptExtra: string;
  refetchAssets: () => unknown;
}

export function isBackgroundMessageLimitReached(): boolean {
  const { backgroundMessageLimit } = store.get(configAtom);
  return backgroundMessageLimit != null && getTodayBackgroundCount() >= backgroundMessageLimit;
}

const canSendBackgroundMessage = (contact: Contact): boolean =>
  isBackgroundMessageEligible(contact, store.get(activeChatContactIdAtom));

function pickRandomRole(): Contact | undefined {
  const candidates = getContacts().filter(
    (contact) => canSendBackgroundMessage(contact) && !isImmersiveRoleplayEnabled(contact.id),
  );
  return candidates[Math.floor(Math.random() * candidates.length)];
}

/**
 * Returns the current record of a role, or undefined if the role may no longer send a background
 * message.
 */
const findEligibleRole = (id: string): Contact | undefined =>
  getContacts().find((contact) => contact.id === id && canSendBackgroundMessage(contact));

async function readHistory(
  contact: Contact,
  profile: UserProfile,
  signal: AbortSignal,
): Promise<LocalMessage[]> {
  await rejectIfAborted(signal, fetchNewestPage(contact.id));
  const total = await rejectIfAborted(signal, MessageRepository.getCount(contact.id));
  const limit = getSegmentedHistoryWindowLength(
    total,
    contact.memoryCount || defaultMemoryEnhanceSetting.memoryCount,
  );
  const messages =
    limit > 0
      ? await rejectIfAborted(signal, MessageRepository.getMessages(contact.id, { limit }))
      : [];
  const moderatedMessages = messages.filter((message) => !isAwaitingModeration(message));
  return transformMessagesForAI(moderatedMessages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });
}

async function buildRequest(
  contact: Contact,
  { profile, backgroundPromptExtra }: BackgroundMessageContext,
  signal: AbortSignal,
): Promise<AiMessage[]> {
  const history = await readHistory(contact, profile, signal);
  const memoryList = await rejectIfAborted(signal, resolvePromptMemoryList(contact));
  const { systemPrompt, supplementalContext } = getBackgroundPrompt({
    contact: memoryList ? { ...contact, memoryList } : contact,
    profile,
  });
  const historyContext = buildBackgroundHistoryContext(
    history,
    contact.name,
    supplementalContext,
    getTodayBackgroundCount(),
  );
  const request: AiMessage[] = [
    { role: 'system', content: systemPrompt },
    { role: 'user', content: historyContext },
  ];
  if (backgroundPromptExtra) request.push({ role: 'user', content: backgroundPromptExtra });
  request.push({ role: 'user', content: buildSystemInstruction(contact) });
  return request;
}

const isBackgroundAction = ({ type }: ReplyAction): boolean =>
  BACKGROUND_MESSAGE_KEYS.some((allowedType) => allowedType === type);

/**
 * Requests a message of the role from the AI, and stores the message in the chat. Reads the role
 * again after each request. Stores nothing if the user has opened the role's chat, blocked the role
 * or deleted the role in the meantime.
 */
async function requestAndStoreMessage(
  roleId: string,
  context: BackgroundMessageContext,
  signal: AbortSignal,
): Promise<void> {
  const pickedRole = findEligibleRole(roleId);
  if (!pickedRole) return;
  const request = await buildRequest(pickedRole, context, signal);

  const requestingRole = findEligibleRole(roleId);
  if (!requestingRole) return;
  const response = await rejectIfAborted(
    signal,
    getAiJson(request, store.get(configAtom), 'background', {
      botTemplateId: resolveBotTemplateId(requestingRole),
      botSettingVersion: requestingRole.settingVersion,
      cid: getCidByChatId(roleId),
    }),
  );

  const contact = findEligibleRole(roleId);
  if (!contact) return;
  // Count the response towards the daily limit even if it cannot be used, because the user has paid
  // for it.
  const hasDailyLimit = store.get(configAtom).backgroundMessageLimit != null;
  if (hasDailyLimit) incrementTodayBackgroundCount();
  context.refetchAssets();

  const { profile } = context;
  const reply = await rejectIfAborted(signal, parseModelReply(response, { name: contact.name }));
  const allowedActions = (reply?.messages ?? []).filter(isBackgroundAction);
  const actions = applySettings(allowedActions, contact, profile.id).map((action) => ({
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

/**
 * Requests and stores a message. If the server refuses the request because the role's creator has
 * changed the role, updates the role and retries once.
 */
async function requestMessageAndRetryIfOutdated(
  contact: Contact,
  context: BackgroundMessageContext,
  signal: AbortSignal,
): Promise<void> {
  try {
    await requestAndStoreMessage(contact.id, context, signal);
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    const sourceBot = await rejectIfAborted(signal, fetchSourceBot(contact));
    const updatedRole = applySourceSettings(contact, sourceBot);
    if (updatedRole) await requestAndStoreMessage(contact.id, context, signal);
  }
}

let isRequestInFlight = false;

/**
 * Selects a random role, which then sends a message to the user. Never rejects: after an error, the
 * next attempt follows after the normal interval.
 */
export async function sendBackgroundMessage(context: BackgroundMessageContext): Promise<void> {
  // In browsers, only the tab that has opened the database sends background messages.
  if (isRequestInFlight || !isDatabaseInitialized()) return;
  if (isBackgroundMessageLimitReached() || context.balance <= 0) return;
  const contact = pickRandomRole();
  if (!contact) return;

  const signal = getChatSignal(contact.id);
  isRequestInFlight = true;
  try {
    await requestMessageAndRetryIfOutdated(contact, context, signal);
  } catch (error) {
    if (signal.aborted) return;
    if (isBotNotFoundError(error)) {
      updateRole(contact.id, { sourceDeleted: true });
    } else {
      // Log only the name of the error, because the server's error message may quote the chat.
      const name = error instanceof Error ? error.name : 'unknown';
      logger.warning('[background] A role could not send a message', name);
    }
  } finally {
    isRequestInFlight = false;
  }
}

import {
  applyVoiceAndNudgeSettingsToReply,
  getAiJson,
  parseModelReply,
  updateRoleStatusAndSendAnalytics,
  type RoleAction,
} from '@/ai';
import { storeProactiveMessages } from '@/ai/proactive';
import { logger } from '@/core/diagnostics';
import { getChatSignal, rejectIfAborted } from '@/core/events';
import {
  activeChatContactIdAtom,
  atomStore,
  configAtom,
  getCidByChatId,
  getContacts,
  getTodayBackgroundCount,
  incrementTodayBackgroundCount,
  isImmersiveRoleplayEnabled,
  updateRole,
} from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import {
  storeSettingsOfFetchedRole,
  fetchRoleToCopySettingsFrom,
  isBotNotFoundError,
  isBotVersionConflictError,
  resolveBotTemplateId,
} from '@/roles/contacts';
import { isDatabaseInitialized } from '@/store';
import { BACKGROUND_MESSAGE_KEYS } from './backgroundTypes';
import {
  buildProactiveMessageRequest,
  type ProactiveMessageRequestContext,
} from './buildProactiveMessageRequest';
import { isBackgroundMessageEligible } from './isBackgroundMessageEligible';

export interface ProactiveMessageContextWithBalance extends ProactiveMessageRequestContext {
  balance: number;
  refetchAssets: () => unknown;
}

function isDailyProactiveMessageLimitReached(): boolean {
  const { backgroundMessageLimit } = atomStore.get(configAtom);
  return backgroundMessageLimit != null && getTodayBackgroundCount() >= backgroundMessageLimit;
}

const canRoleSendProactiveMessage = (contact: Contact): boolean =>
  isBackgroundMessageEligible(contact, atomStore.get(activeChatContactIdAtom));

function pickRandomRole(): Contact | undefined {
  const candidates = getContacts().filter(
    (contact) => canRoleSendProactiveMessage(contact) && !isImmersiveRoleplayEnabled(contact.id),
  );
  return candidates[Math.floor(Math.random() * candidates.length)];
}

/**
 * Returns the role if it may still write to the user without being asked. Returns undefined if not,
 * for example because the user has opened the role's chat in the meantime.
 */
const getRoleIfAllowedToMessageFirst = (id: string): Contact | undefined =>
  getContacts().find((contact) => contact.id === id && canRoleSendProactiveMessage(contact));

const canBeSentProactively = ({ type }: RoleAction): boolean =>
  BACKGROUND_MESSAGE_KEYS.some((allowedType) => allowedType === type);

/**
 * Parses the AI's response. Keeps only the types of messages that a role may send without a message
 * from the user.
 */
async function parseProactiveMessages(
  response: string,
  contact: Contact,
  profileId: string,
): Promise<RoleAction[]> {
  const reply = await parseModelReply(response, { name: contact.name });
  const allowedActions = (reply?.messages ?? []).filter(canBeSentProactively);
  return applyVoiceAndNudgeSettingsToReply(allowedActions, contact, profileId).map((action) => ({
    ...action,
    // The message's content and the analytics events contain this id. The stored message has
    // another id, which `storeResponse` creates.
    messageId: createId(),
  }));
}

/**
 * Asks the AI to write a message from the role. Resolves to undefined if the role may no longer
 * write to the user without being asked.
 */
async function requestAiResponse(
  roleId: string,
  context: ProactiveMessageRequestContext,
  signal: AbortSignal,
): Promise<string | undefined> {
  const role = getRoleIfAllowedToMessageFirst(roleId);
  if (!role) return undefined;
  const request = await buildProactiveMessageRequest(role, context, signal);
  // Check again, because the user may have opened the chat in the meantime.
  if (!getRoleIfAllowedToMessageFirst(roleId)) return undefined;
  // Send the version of the settings from which the prompt was built. If the settings have changed
  // since, the server refuses the outdated prompt.
  const options = {
    botTemplateId: resolveBotTemplateId(role),
    botSettingVersion: role.settingVersion,
    cid: getCidByChatId(roleId),
  };
  return rejectIfAborted(
    signal,
    getAiJson(request, atomStore.get(configAtom), 'background', options),
  );
}

/** Counts a response towards the daily limit, and stores its messages in the role's chat. */
async function storeResponse(
  roleId: string,
  response: string,
  profileId: string,
  signal: AbortSignal,
): Promise<void> {
  // If the user has opened the chat in the meantime, drop the response. Dropped responses do not
  // count towards the daily limit.
  const role = getRoleIfAllowedToMessageFirst(roleId);
  if (!role) return;
  // Count this response towards the daily limit, even if it contains no usable message. Each
  // response costs money, so a role whose responses are never usable would otherwise cost money all
  // day.
  const hasDailyLimit = atomStore.get(configAtom).backgroundMessageLimit != null;
  if (hasDailyLimit) incrementTodayBackgroundCount();

  const actions = await rejectIfAborted(signal, parseProactiveMessages(response, role, profileId));
  if (actions.length === 0) return;
  // Send the analytics events before storing the messages, so that messages that cannot be stored
  // are counted, too.
  updateRoleStatusAndSendAnalytics(actions, role, { isProactive: true });
  await storeProactiveMessages(
    role,
    actions.map((action) => ({ id: createId(), content: JSON.stringify(action) })),
    profileId,
    signal,
  );
}

async function requestAndStoreMessage(
  roleId: string,
  { refetchAssets, ...context }: ProactiveMessageContextWithBalance,
  signal: AbortSignal,
): Promise<void> {
  const response = await requestAiResponse(roleId, context, signal);
  if (response === undefined) return;
  // Refetch the balance, since the user has paid for the response even if it is not used.
  refetchAssets();
  await storeResponse(roleId, response, context.profile.id, signal);
}

/**
 * Requests and stores a message. If the server refuses the request because the creator of the role
 * has changed it, updates the role on this device and retries once.
 */
async function requestProactiveMessageWithRetry(
  contact: Contact,
  context: ProactiveMessageContextWithBalance,
  signal: AbortSignal,
): Promise<void> {
  try {
    await requestAndStoreMessage(contact.id, context, signal);
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    const sourceBot = await rejectIfAborted(signal, fetchRoleToCopySettingsFrom(contact));
    const hasNewSettings = !!storeSettingsOfFetchedRole(contact, sourceBot);
    // Without new settings, the server would refuse the request again. `requestAndStoreMessage`
    // reads the new settings from the store.
    if (hasNewSettings) await requestAndStoreMessage(contact.id, context, signal);
  }
}

let isRequestInFlight = false;

/**
 * Makes a random role send a message to the user. Never rejects: after an error, the next attempt
 * follows after the normal interval.
 */
export async function sendProactiveMessage(
  context: ProactiveMessageContextWithBalance,
): Promise<void> {
  // In browsers, only the tab that has opened the database sends background messages.
  if (isRequestInFlight || !isDatabaseInitialized()) return;
  if (isDailyProactiveMessageLimitReached() || context.balance <= 0) return;
  const contact = pickRandomRole();
  if (!contact) return;

  const signal = getChatSignal(contact.id);
  isRequestInFlight = true;
  try {
    await requestProactiveMessageWithRetry(contact, context, signal);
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

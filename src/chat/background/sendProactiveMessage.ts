import { updateRoleStatusAndSendAnalytics } from '@/ai';
import { storeProactiveMessages } from '@/ai/proactive';
import { logger } from '@/core/diagnostics';
import { getChatSignal, rejectIfAborted } from '@/core/events';
import {
  atomStore,
  configAtom,
  getTodayBackgroundCount,
  incrementTodayBackgroundCount,
  isImmersiveRoleplayEnabled,
  updateRole,
} from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { isBotNotFoundError } from '@/roles/contacts';
import { isDatabaseInitialized } from '@/store';
import type { ProactiveMessageRequestContext } from './buildProactiveMessageRequest';
import { getRolesAllowedToWriteFirst } from './isBackgroundMessageEligible';
import { parseProactiveMessages } from './parseProactiveMessages';
import { requestProactiveMessage } from './requestProactiveMessage';

export interface ProactiveMessageContextWithBalance extends ProactiveMessageRequestContext {
  balance: number;
  refetchAssets: () => unknown;
}

/** Returns how many times per day roles may write unprompted. All roles share this limit. */
const getDailyLimit = (): number => atomStore.get(configAtom).backgroundMessageLimit ?? Infinity;

function pickRandomRole(): Contact | undefined {
  const roles = getRolesAllowedToWriteFirst().filter(({ id }) => !isImmersiveRoleplayEnabled(id));
  return roles[Math.floor(Math.random() * roles.length)];
}

/** Requests a message from the role, and stores it in the chat. Rejects if the request fails. */
async function requestAndStoreMessage(
  role: Contact,
  { refetchAssets, ...context }: Omit<ProactiveMessageContextWithBalance, 'balance'>,
  signal: AbortSignal,
): Promise<void> {
  const response = await requestProactiveMessage(role, context, signal);
  if (response === undefined) return;
  // The user has paid for the response, even if it is not used.
  refetchAssets();

  // If the user has opened the chat in the meantime, drop the response, because it starts a new
  // topic and would interrupt the conversation. Dropped responses do not count towards the daily
  // limit.
  const currentRole = getRolesAllowedToWriteFirst().find(({ id }) => id === role.id);
  if (!currentRole) return;
  // Count the response even if it contains no usable message, because the user has paid for it.
  if (Number.isFinite(getDailyLimit())) incrementTodayBackgroundCount();

  const actions = await rejectIfAborted(
    signal,
    parseProactiveMessages(response, currentRole, context.profile.id),
  );
  if (actions.length === 0) return;
  // Send the analytics events before storing the messages, so that messages that cannot be stored
  // are counted, too.
  updateRoleStatusAndSendAnalytics(actions, currentRole, { isProactive: true });
  const messages = actions.map((action) => ({ id: createId(), content: JSON.stringify(action) }));
  await storeProactiveMessages(currentRole, messages, context.profile.id, signal);
}

function handleFailure(role: Contact, error: unknown): void {
  if (isBotNotFoundError(error)) {
    updateRole(role.id, { sourceDeleted: true });
    return;
  }
  // Log only the name of the error, because the server's error message may quote the chat.
  const name = error instanceof Error ? error.name : 'unknown';
  logger.warning('[background] A role could not send a message', name);
}

/** Prevents a second message while the first is still being written. */
let isSendingMessage = false;

/**
 * Makes a random role send a message to the user. Never rejects: after an error, the next attempt
 * follows after the normal interval.
 */
export async function sendProactiveMessage({
  balance,
  ...context
}: ProactiveMessageContextWithBalance): Promise<void> {
  // In browsers, only the tab that has opened the database sends background messages.
  if (isSendingMessage || !isDatabaseInitialized()) return;
  if (balance <= 0 || getTodayBackgroundCount() >= getDailyLimit()) return;
  const role = pickRandomRole();
  if (!role) return;

  const signal = getChatSignal(role.id);
  isSendingMessage = true;
  try {
    await requestAndStoreMessage(role, context, signal);
  } catch (error) {
    if (!signal.aborted) handleFailure(role, error);
  } finally {
    isSendingMessage = false;
  }
}

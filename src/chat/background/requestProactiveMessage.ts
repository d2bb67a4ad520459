import { getAiJson } from '@/ai';
import { rejectIfAborted } from '@/core/events';
import { atomStore, configAtom, getCidByChatId } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchRoleToCopySettingsFrom,
  isBotVersionConflictError,
  resolveBotTemplateId,
  storeSettingsOfFetchedRole,
} from '@/roles/contacts';
import {
  buildProactiveMessageRequest,
  type ProactiveMessageRequestContext,
} from './buildProactiveMessageRequest';
import { getRolesAllowedToWriteFirst } from './isBackgroundMessageEligible';

async function requestOnce(
  role: Contact,
  context: ProactiveMessageRequestContext,
  signal: AbortSignal,
): Promise<string | undefined> {
  const request = await buildProactiveMessageRequest(role, context, signal);
  // The user may have opened the role's chat while the request was built.
  const isStillAllowed = getRolesAllowedToWriteFirst().some(({ id }) => id === role.id);
  if (!isStillAllowed) return undefined;
  const options = {
    botTemplateId: resolveBotTemplateId(role),
    // The version of the settings in the prompt. If the role has newer settings on the server, the
    // server refuses the request.
    botSettingVersion: role.settingVersion,
    cid: getCidByChatId(role.id),
  };
  return rejectIfAborted(
    signal,
    getAiJson(request, atomStore.get(configAtom), 'background', options),
  );
}

/**
 * Asks the AI to write a message from the role, which costs money. Resolves to undefined if the AI
 * was not asked, because the role may no longer write first. If the server refuses the request
 * because the creator of the role has changed it, updates the role on this device and retries once.
 */
export async function requestProactiveMessage(
  role: Contact,
  context: ProactiveMessageRequestContext,
  signal: AbortSignal,
): Promise<string | undefined> {
  try {
    return await requestOnce(role, context, signal);
  } catch (error) {
    if (!isBotVersionConflictError(error)) throw error;
    const bot = await rejectIfAborted(signal, fetchRoleToCopySettingsFrom(role));
    const updatedRole = storeSettingsOfFetchedRole(role, bot);
    // Without new settings, the server would refuse the request again.
    return updatedRole ? requestOnce(updatedRole, context, signal) : undefined;
  }
}

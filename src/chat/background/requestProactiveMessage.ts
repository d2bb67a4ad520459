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

/** Resolves to undefined if the role may no longer write. Rejects if the request fails. */
async function requestOnce(
  role: Contact,
  context: ProactiveMessageRequestContext,
  signal: AbortSignal,
): Promise<string | undefined> {
  const request = await buildProactiveMessageRequest(role, context, signal);
  // Check again, because the user may have opened the role's chat in the meantime.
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
 * Requests a message that the role sends on its own, not as a reply. Resolves to undefined if no
 * request has reached the AI. The user then pays nothing.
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
    // Retry only if the role was updated, because the server refuses outdated settings.
    return updatedRole ? requestOnce(updatedRole, context, signal) : undefined;
  }
}

import { replaceEqualDeep } from '@tanstack/react-query';
import { OFFICIAL_ASSISTANT_ID, type AutoSummary, type Contact, type ContactVoice } from '@/model';
import { convertMemoriesToList, getPreferredMemoryList } from '../memories/memoryList';
import {
  getMemoryListByCid,
  hasMemoryListCacheForCid,
  setMemoryListByCid,
} from '../memorySync/memoryCache';
import { omitFields, pickDefinedFields } from './filterFields';
import { BOT_PERSONA_KEYS } from './sourceBot';

const isPinField = (_: unknown, name: string) => name === 'pinned' || name === 'pinnedAt';

/**
 * Merges the settings for automatic summaries. The server does not store the texts in these
 * settings, so an empty text in `remote` must not replace the text in `local`.
 */
function mergeSummarySettings(local?: AutoSummary, remote?: AutoSummary): AutoSummary | undefined {
  if (!remote) return local;
  return {
    ...local,
    ...remote,
    prompt: remote.prompt?.trim() ? remote.prompt : (local?.prompt ?? remote.prompt),
    summary: remote.summary?.trim() ? remote.summary : (local?.summary ?? remote.summary),
  };
}

/**
 * Returns the server's voice. If the server's record lacks the name of the voice, adds the name
 * that is stored on the device.
 */
function mergeVoices(local?: ContactVoice, remote?: ContactVoice): ContactVoice | undefined {
  if (!remote?.voiceId || remote.voiceName || remote.voiceId !== local?.voiceId) return remote;
  return { ...remote, ...pickDefinedFields(local, ['voiceName']) };
}

/** The fields that a copy of a public role takes from the original. */
const FIELDS_COPIED_FROM_PUBLIC_ROLE: readonly string[] = [...BOT_PERSONA_KEYS, 'settingVersion'];

/**
 * The device fetches the persona of a copied role directly from the public role, so the persona in
 * `serverContact` may be outdated. `ownVersion` changes when the user edits the copy.
 */
function omitFieldsCopiedFromPublicRole(local: Contact, serverContact: Contact): Contact {
  const { ownVersion } = serverContact;
  if (ownVersion === undefined || ownVersion !== local.ownVersion) return serverContact;
  return omitFields(
    serverContact,
    (_, name) =>
      FIELDS_COPIED_FROM_PUBLIC_ROLE.includes(name) && local[name as keyof Contact] !== undefined,
  );
}

type Memories = Pick<Contact, 'memories' | 'memoryList'>;

function mergeMemories(local: Contact, remote: Contact): Memories {
  if (local.memories?.trim()) {
    return { memories: local.memories, memoryList: getPreferredMemoryList(local) };
  }
  if (remote.memories != null) {
    return { memories: remote.memories, memoryList: convertMemoriesToList(remote.memories) };
  }
  return { memories: local.memories, memoryList: local.memoryList };
}

/**
 * Returns the memories of a conversation from the cache. If the cache has none, adds `memories` to
 * the cache and returns them.
 */
function getCachedMemoriesOrCacheGivenOnes(cid: string | undefined, memories: Memories): Memories {
  if (!cid) return memories;
  if (hasMemoryListCacheForCid(cid)) return { memories: '', memoryList: getMemoryListByCid(cid) };
  if (Array.isArray(memories.memoryList)) setMemoryListByCid(cid, memories.memoryList);
  return memories;
}

/** Returns `local` itself if nothing has changed, to avoid re-renders and writes. */
export function mergeContactWithRemotePriority(local: Contact, serverContact: Contact): Contact {
  const serverRole = omitFieldsCopiedFromPublicRole(local, serverContact);
  // If the user has pinned or unpinned the chat on this device, ignore the server's value until
  // both values are equal.
  const keepsOwnPin = local.hasOwnPin && serverRole.pinned !== local.pinned;
  const remote = keepsOwnPin ? omitFields(serverRole, isPinField) : serverRole;
  const merged: Contact = { ...local, ...remote };
  if (local.hasOwnPin && !keepsOwnPin) merged.hasOwnPin = undefined;
  // Remove `pinnedAt` from unpinned chats, because a chat with this field counts as pinned. The
  // server's record lacks the field, so the merge above has kept the old value.
  if (remote.pinned === false && 'pinnedAt' in local) merged.pinnedAt = undefined;
  if ('voice' in remote) merged.voice = mergeVoices(local.voice, remote.voice);
  const autoSummary = mergeSummarySettings(local.autoSummary, remote.autoSummary);
  if (autoSummary) merged.autoSummary = autoSummary;
  const { memories, memoryList } = getCachedMemoriesOrCacheGivenOnes(
    merged.cid,
    mergeMemories(local, remote),
  );
  if (memories !== undefined) merged.memories = memories;
  if (memoryList !== undefined) merged.memoryList = memoryList;
  return replaceEqualDeep(local, merged);
}

/**
 * Keeps the server's order. Roles that exist only on the device follow at the end. Without
 * `keepOrphanLocal`, omits these roles, except the official assistant.
 */
export function mergeContactsWithRemotePriority(
  local: Contact[],
  remote: Contact[],
  { keepOrphanLocal = true }: { keepOrphanLocal?: boolean } = {},
): Contact[] {
  const localRolesById = new Map(local.map((contact) => [contact.id, contact]));
  const merged: Contact[] = [];
  for (const contact of remote) {
    const localContact = localRolesById.get(contact.id);
    localRolesById.delete(contact.id);
    if (contact.deleted) continue;
    merged.push(localContact ? mergeContactWithRemotePriority(localContact, contact) : contact);
  }
  const assistant = localRolesById.get(OFFICIAL_ASSISTANT_ID);
  if (assistant) merged.push(assistant);
  localRolesById.delete(OFFICIAL_ASSISTANT_ID);
  return keepOrphanLocal ? [...merged, ...localRolesById.values()] : merged;
}

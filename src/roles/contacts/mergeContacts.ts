import { replaceEqualDeep } from '@tanstack/react-query';
import { OFFICIAL_ASSISTANT_ID, type AutoSummary, type Contact, type ContactVoice } from '@/model';
import { convertMemoriesToList, getPreferredMemoryList } from '../memories/memoryList';
import {
  getMemoryListByCid,
  hasMemoryListCacheForCid,
  setMemoryListByCid,
} from '../memorySync/memoryCache';
import { dropFields, pickFields } from './fields';
import { BOT_PERSONA_KEYS } from './sourceBot';

const isPin = (_: unknown, name: string) => name === 'pinned' || name === 'pinnedAt';

/** The server does not know the texts of a summary. */
function mergeSummaries(local?: AutoSummary, remote?: AutoSummary): AutoSummary | undefined {
  if (!remote) return local;
  return {
    ...local,
    ...remote,
    prompt: remote.prompt?.trim() ? remote.prompt : (local?.prompt ?? remote.prompt),
    summary: remote.summary?.trim() ? remote.summary : (local?.summary ?? remote.summary),
  };
}

/** Nor the name of a voice. */
const mergeVoices = (local?: ContactVoice, remote?: ContactVoice): ContactVoice | undefined =>
  remote?.voiceId && remote.voiceId === local?.voiceId
    ? { ...remote, ...(!remote.voiceName && pickFields(local, ['voiceName'])) }
    : remote;

const TAKEN_FIELDS: readonly string[] = [...BOT_PERSONA_KEYS, 'settingVersion'];

/**
 * The server lists a copy as the user has it there, while the role here follows its source. What it
 * has taken from there stays for as long as the copy itself is known to be unchanged.
 */
function keepTaken(local: Contact, listed: Contact): Contact {
  const { ownVersion } = listed;
  if (ownVersion === undefined || ownVersion !== local.ownVersion) return listed;
  return dropFields(
    listed,
    (_, name) => TAKEN_FIELDS.includes(name) && local[name as keyof Contact] !== undefined,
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

/** What the cache holds of a conversation is newer than the role's own list; else it gets that. */
function reconcileWithCache(cid: string | undefined, memories: Memories): Memories {
  if (!cid) return memories;
  if (hasMemoryListCacheForCid(cid)) return { memories: '', memoryList: getMemoryListByCid(cid) };
  if (Array.isArray(memories.memoryList)) setMemoryListByCid(cid, memories.memoryList);
  return memories;
}

/**
 * One role, as the server and the device know it. What both know, the server knows better. A role
 * without news stays the same object, so that nothing of it is drawn or written anew.
 */
export function mergeContactWithRemotePriority(local: Contact, listed: Contact): Contact {
  const sent = keepTaken(local, listed);
  // It stands until the server says the same, whose news count from then on.
  const hasOwnPin = local.hasOwnPin && sent.pinned !== local.pinned;
  const remote = hasOwnPin ? dropFields(sent, isPin) : sent;
  const merged = { ...local, ...remote };
  const autoSummary = mergeSummaries(local.autoSummary, remote.autoSummary);
  const { memories, memoryList } = reconcileWithCache(merged.cid, mergeMemories(local, remote));
  return replaceEqualDeep(local, {
    ...merged,
    ...(local.hasOwnPin && !hasOwnPin && { hasOwnPin: undefined }),
    // Either of the two pins a chat, and the server names no time for one that is not.
    ...(remote.pinned === false && 'pinnedAt' in local && { pinnedAt: undefined }),
    ...('voice' in remote && { voice: mergeVoices(local.voice, remote.voice) }),
    ...(autoSummary && { autoSummary }),
    ...(memories !== undefined && { memories }),
    ...(memoryList !== undefined && { memoryList }),
  });
}

/**
 * The server's roles in its order, then the official assistant, which only the device has, and
 * then, unless orphans are to go, those that the server does not name.
 */
export function mergeContactsWithRemotePriority(
  local: Contact[],
  remote: Contact[],
  { keepOrphanLocal = true }: { keepOrphanLocal?: boolean } = {},
): Contact[] {
  const locals = new Map(local.map((contact) => [contact.id, contact]));
  const merged: Contact[] = [];
  for (const contact of remote) {
    const twin = locals.get(contact.id);
    locals.delete(contact.id);
    if (contact.deleted) continue;
    merged.push(twin ? mergeContactWithRemotePriority(twin, contact) : contact);
  }
  const assistant = locals.get(OFFICIAL_ASSISTANT_ID);
  if (assistant) merged.push(assistant);
  locals.delete(OFFICIAL_ASSISTANT_ID);
  return keepOrphanLocal ? [...merged, ...locals.values()] : merged;
}

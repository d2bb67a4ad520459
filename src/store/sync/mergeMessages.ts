import type { LocalMessage } from '@/model';

export type MergeStrategy = 'latest_wins' | 'server_wins' | 'client_wins';

const sortByTime = (messages: Map<string, LocalMessage>): LocalMessage[] =>
  [...messages.values()].sort((a, b) => a.createdAt - b.createdAt);

/**
 * Merges the messages of the device and of the server into one list, oldest first. The strategy
 * decides which version to keep if the contents of a message differ.
 */
export function mergeMessageLists(
  localMessages: LocalMessage[],
  serverMessages: LocalMessage[],
  strategy: MergeStrategy = 'latest_wins',
): LocalMessage[] {
  const merged = new Map<string, LocalMessage>(
    serverMessages.map((message) => [message.id, { ...message, syncStatus: 'synced' }]),
  );
  for (const local of localMessages) {
    const server = merged.get(local.id);
    if (!server) {
      merged.set(local.id, { ...local, syncStatus: local.syncStatus ?? 'pending' });
    } else if (
      local.content !== server.content &&
      shouldKeepLocalVersion(local, server, strategy)
    ) {
      merged.set(local.id, { ...local, syncStatus: 'pending' });
    }
  }
  return sortByTime(merged);
}

function shouldKeepLocalVersion(
  local: LocalMessage,
  server: LocalMessage,
  strategy: MergeStrategy,
): boolean {
  if (strategy === 'server_wins') return false;
  if (strategy === 'client_wins') return true;
  return getLastChangeTime(local) > getLastChangeTime(server);
}

const getLastChangeTime = ({ syncedAt, createdAt }: LocalMessage): number =>
  syncedAt || createdAt || 0;

/**
 * Adds incoming messages to a list, and sorts the list, oldest first. If a message is in both
 * lists, keeps the newer version.
 */
export function mergeNewMessages(
  existing: LocalMessage[],
  incoming: LocalMessage[],
): LocalMessage[] {
  const merged = new Map(existing.map((message) => [message.id, message]));
  for (const message of incoming) {
    const current = merged.get(message.id);
    if (!current || isNewerVersion(message, current)) merged.set(message.id, message);
  }
  return sortByTime(merged);
}

const isNewerVersion = (incoming: LocalMessage, current: LocalMessage): boolean =>
  (incoming.syncStatus === 'synced' && current.syncStatus !== 'synced') ||
  (incoming.version ?? 0) > (current.version ?? 0);

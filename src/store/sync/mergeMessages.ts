import type { LocalMessage } from '@/model';

export type MergeStrategy = 'latest_wins' | 'server_wins' | 'client_wins';

const byTime = (messages: Map<string, LocalMessage>): LocalMessage[] =>
  [...messages.values()].sort((a, b) => a.createdAt - b.createdAt);

/** The device's and the server's messages of a chat as one list, each id once, oldest first. */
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
    } else if (local.content !== server.content && keepsLocal(local, server, strategy)) {
      merged.set(local.id, { ...local, syncStatus: 'pending' });
    }
  }
  return byTime(merged);
}

function keepsLocal(local: LocalMessage, server: LocalMessage, strategy: MergeStrategy): boolean {
  if (strategy === 'server_wins') return false;
  if (strategy === 'client_wins') return true;
  return lastChange(local) > lastChange(server);
}

const lastChange = ({ syncedAt, createdAt }: LocalMessage): number => syncedAt || createdAt || 0;

/** The messages at hand with those that came in, each id once, oldest first. */
export function mergeNewMessages(
  existing: LocalMessage[],
  incoming: LocalMessage[],
): LocalMessage[] {
  const merged = new Map(existing.map((message) => [message.id, message]));
  for (const message of incoming) {
    const known = merged.get(message.id);
    if (!known || isNewer(message, known)) merged.set(message.id, message);
  }
  return byTime(merged);
}

const isNewer = (incoming: LocalMessage, known: LocalMessage): boolean =>
  (incoming.syncStatus === 'synced' && known.syncStatus !== 'synced') ||
  (incoming.version ?? 0) > (known.version ?? 0);

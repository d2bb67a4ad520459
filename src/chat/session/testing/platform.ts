/* Replaces the platform's modules for one device of a test. */

const entries = new Map<string, string>();

export const keyValueStore = {
  getItem: (key: string): string | null => entries.get(key) ?? null,
  setItem: (key: string, value: string): void => void entries.set(key, value),
  removeItem: (key: string): void => void entries.delete(key),
  getAllKeys: (): string[] => [...entries.keys()],
};

export const storageAccess = { canWrite: true };

type ConnectionListener = (isConnected: boolean) => void;

let connected = true;
const listeners = new Set<ConnectionListener>();

export const isConnected = async (): Promise<boolean> => connected;

export function subscribeToConnectionChanges(listener: ConnectionListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function setNetworkConnected(isConnectedNow: boolean): void {
  if (connected === isConnectedNow) return;
  connected = isConnectedNow;
  listeners.forEach((listener) => listener(connected));
}

export type LogLevel = 'log' | 'warning' | 'error';

export interface LogEntry {
  id: string;
  level: LogLevel;
  timestamp: number;
  args: unknown[];
}

const MAX_ENTRIES = 500;

let entries: readonly LogEntry[] = [];
let sequence = 0;
const listeners = new Set<() => void>();

/**
 * Replaces the list instead of changing it, because React detects changes by comparing references.
 */
function setEntries(newEntries: readonly LogEntry[]): void {
  entries = newEntries;
  listeners.forEach((listener) => listener());
}

/** The recorded log calls for the log console, oldest first. */
export const loggerStore = {
  getSnapshot: (): readonly LogEntry[] => entries,
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  clear: (): void => setEntries([]),
};

export function addLogEntry(level: LogLevel, args: unknown[]): void {
  const timestamp = Date.now();
  sequence += 1;
  const entry = { id: `${timestamp}-${sequence}`, level, timestamp, args };
  setEntries([...entries.slice(1 - MAX_ENTRIES), entry]);
}

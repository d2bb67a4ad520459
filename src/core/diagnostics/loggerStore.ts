export type LogLevel = 'log' | 'warning' | 'error';

export interface LogEntry {
  id: string;
  level: LogLevel;
  timestamp: number;
  args: unknown[];
}

const MAX_LOG_ENTRIES = 500;

let entries: readonly LogEntry[] = [];
let sequence = 0;
const listeners = new Set<() => void>();

/**
 * Replaces the list instead of changing it, because React detects changes by comparing references.
 */
function setLogEntries(newEntries: readonly LogEntry[]): void {
  entries = newEntries;
  listeners.forEach((listener) => listener());
}

/** Gives the log console access to the log entries, which are sorted oldest first. */
export const loggerStore = {
  getSnapshot: (): readonly LogEntry[] => entries,
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  clear: (): void => setLogEntries([]),
};

export function addLogEntry(level: LogLevel, args: unknown[]): void {
  const timestamp = Date.now();
  sequence += 1;
  const entry = { id: `${timestamp}-${sequence}`, level, timestamp, args };
  setLogEntries([...entries.slice(1 - MAX_LOG_ENTRIES), entry]);
}

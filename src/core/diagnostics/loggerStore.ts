export type LogLevel = 'log' | 'warning' | 'error';

/** One recorded call of the logger. */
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

/** Each change makes a new list, so that a reader sees one by comparing the two. */
function publish(next: readonly LogEntry[]): void {
  entries = next;
  listeners.forEach((listener) => listener());
}

/** The recorded calls, oldest first, for the log console. */
export const loggerStore = {
  getSnapshot: (): readonly LogEntry[] => entries,
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  clear: (): void => publish([]),
};

export function recordLog(level: LogLevel, args: unknown[]): void {
  const timestamp = Date.now();
  sequence += 1;
  const entry = { id: `${timestamp}-${sequence}`, level, timestamp, args };
  publish([...entries.slice(1 - MAX_ENTRIES), entry]);
}

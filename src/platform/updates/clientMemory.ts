import { keyValueStore } from '../storage';

const KEY = 'update_client';
const COHORTS = 1000;

/** What the update client knows from one start of the app to the next. */
interface Memory {
  /** The bundle that came with the build. */
  builtInId?: string;
  /** The bundle that was downloaded last. */
  installed?: { id: string; createdAt: number; runtimeVersion: string | null };
  cohort?: string;
}

export const clientMemory = {
  read(): Memory {
    try {
      return JSON.parse(keyValueStore.getItem(KEY) ?? '{}') as Memory;
    } catch {
      return {};
    }
  },
  update(changes: Memory): void {
    keyValueStore.setItem(KEY, JSON.stringify({ ...clientMemory.read(), ...changes }));
  },
  /** Drawn once for each installation. */
  getCohort(): string {
    const known = clientMemory.read().cohort;
    if (known) return known;
    const cohort = String(1 + Math.floor(Math.random() * COHORTS));
    clientMemory.update({ cohort });
    return cohort;
  },
};

import { keyValueStore } from '../storage';

const UPDATE_CLIENT_KEY = 'update_client';
const COHORT_COUNT = 1000;

/** The data that the update client stores for the next start of the app. */
interface StoredUpdateState {
  /** The id of the bundle that is built into the app. */
  builtInId?: string;
  /** The bundle that was downloaded last. */
  installed?: { id: string; createdAt: number; runtimeVersion: string | null };
  cohort?: string;
}

export const updateStorage = {
  read(): StoredUpdateState {
    try {
      return JSON.parse(keyValueStore.getItem(UPDATE_CLIENT_KEY) ?? '{}') as StoredUpdateState;
    } catch {
      return {};
    }
  },
  update(changes: StoredUpdateState): void {
    keyValueStore.setItem(
      UPDATE_CLIENT_KEY,
      JSON.stringify({ ...updateStorage.read(), ...changes }),
    );
  },
  /** Returns the random cohort of this installation, from "1" to "1000". */
  getCohort(): string {
    const storedCohort = updateStorage.read().cohort;
    if (storedCohort) return storedCohort;
    const cohort = String(1 + Math.floor(Math.random() * COHORT_COUNT));
    updateStorage.update({ cohort });
    return cohort;
  },
};

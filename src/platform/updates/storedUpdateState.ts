import { keyValueStore } from '../storage';

const STORED_UPDATE_STATE_KEY = 'update_client';
const ROLLOUT_COHORT_COUNT = 1000;

/** The data that the update client stores for the next start of the app. */
interface StoredUpdateState {
  /** The id of the bundle that is built into the app. */
  builtInId?: string;
  /** The bundle that was downloaded last. Despite the name `installed`, it may never have run. */
  installed?: { id: string; createdAt: number; runtimeVersion: string | null };
  cohort?: string;
}

export const storedUpdateState = {
  read(): StoredUpdateState {
    try {
      return JSON.parse(
        keyValueStore.getItem(STORED_UPDATE_STATE_KEY) ?? '{}',
      ) as StoredUpdateState;
    } catch {
      return {};
    }
  },
  update(changes: StoredUpdateState): void {
    keyValueStore.setItem(
      STORED_UPDATE_STATE_KEY,
      JSON.stringify({ ...storedUpdateState.read(), ...changes }),
    );
  },
  /** Returns the random cohort of this installation, from "1" to "1000". */
  getCohort(): string {
    const storedCohort = storedUpdateState.read().cohort;
    if (storedCohort) return storedCohort;
    const cohort = String(1 + Math.floor(Math.random() * ROLLOUT_COHORT_COUNT));
    storedUpdateState.update({ cohort });
    return cohort;
  },
};

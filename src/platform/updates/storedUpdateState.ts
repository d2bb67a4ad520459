import { keyValueStore } from '../storage';

const STORED_UPDATE_STATE_KEY = 'update_client';
const ROLLOUT_COHORT_COUNT = 1000;

/** The data that the update client keeps for the next start of the app. */
interface UpdateState {
  /** The id of the bundle that is built into the app. */
  builtInId?: string;
  /** The bundle that was downloaded last. It may never have run. */
  lastDownload?: { id: string; createdAt: number; runtimeVersion: string | null };
  /**
   * The update channel to which the app must return. Set only while the app checks another channel.
   */
  channelBeforeCheck?: string;
  cohort?: string;
}

// In the stored text, `lastDownload` is named "installed". Do not rename it, because installed apps
// have stored such texts.
const serializeUpdateState = ({ lastDownload, ...state }: UpdateState): string =>
  JSON.stringify({ ...state, installed: lastDownload });

function parseUpdateState(text: string | null): UpdateState {
  try {
    const { installed: lastDownload, ...state } = JSON.parse(text ?? '{}');
    return { ...state, lastDownload };
  } catch {
    return {};
  }
}

export const storedUpdateState = {
  read: (): UpdateState => parseUpdateState(keyValueStore.getItem(STORED_UPDATE_STATE_KEY)),
  update(changes: UpdateState): void {
    const newState = { ...storedUpdateState.read(), ...changes };
    keyValueStore.setItem(STORED_UPDATE_STATE_KEY, serializeUpdateState(newState));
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

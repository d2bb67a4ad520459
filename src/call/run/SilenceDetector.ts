import { AiDialogueState } from '../session';

/**
 * Sent to the AI agent in the user's name, to make it begin a new topic. The agent returns this
 * text as a subtitle, which the app must hide.
 */
export const SILENCE_PROMPT = '(对方已经沉默了一段时间，你需要主动找个话题继续聊天。)';

/** The max volume of the microphone, from 0 to 100, at which the user counts as silent. */
const MAX_SILENT_VOLUME = 10;
const NEW_TOPIC_CHECK_INTERVAL_MS = 2000;
const NEW_TOPIC_AFTER_SILENCE_MS = 10_000;
const HANG_UP_CHECK_INTERVAL_MS = 5000;
const HANG_UP_AFTER_USER_SILENCE_MS = 300_000;

interface SilenceHandlers {
  /** Called after every ten seconds in which neither side has spoken. */
  onSilence: () => void;
  /** Called once, when the user has been silent for five minutes. */
  onUserInactive: () => void;
}

/** Detects silence in a call, from the volume of the microphone and the state of the AI agent. */
export class SilenceDetector {
  private userLastSpokeAt = 0;
  /** The time at which the AI agent began to listen. Undefined while the agent thinks or speaks. */
  private listeningSince?: number;
  private lastPromptAt = 0;

  recordVolume(volume: number): void {
    if (volume > MAX_SILENT_VOLUME) this.userLastSpokeAt = performance.now();
  }

  recordAgentState(state: AiDialogueState): void {
    // The agent may report several times that it is listening, so keep the time of the first report.
    if (state === AiDialogueState.Listening) this.listeningSince ??= performance.now();
    else this.listeningSince = undefined;
  }

  /** Starts the detection, which stops when `signal` is aborted. */
  start(signal: AbortSignal, { onSilence, onUserInactive }: SilenceHandlers): void {
    this.userLastSpokeAt = performance.now();
    const silenceTimer = setInterval(() => {
      if (this.isSilent()) {
        this.lastPromptAt = performance.now();
        onSilence();
      }
    }, NEW_TOPIC_CHECK_INTERVAL_MS);

    let wasInactive = false;
    const inactivityTimer = setInterval(() => {
      const isInactive = performance.now() - this.userLastSpokeAt >= HANG_UP_AFTER_USER_SILENCE_MS;
      // When the app returns from the background on Android, delayed volume events may arrive only
      // after the first check. So the user counts as inactive only after two checks without speech.
      if (isInactive && wasInactive) {
        clearInterval(inactivityTimer);
        onUserInactive();
      }
      wasInactive = isInactive;
    }, HANG_UP_CHECK_INTERVAL_MS);

    signal.addEventListener('abort', () => {
      clearInterval(silenceTimer);
      clearInterval(inactivityTimer);
    });
  }

  private isSilent(): boolean {
    if (this.listeningSince === undefined) return false;
    const silentSince = Math.max(this.userLastSpokeAt, this.listeningSince, this.lastPromptAt);
    return performance.now() - silentSince >= NEW_TOPIC_AFTER_SILENCE_MS;
  }
}

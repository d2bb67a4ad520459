import { AiDialogueState } from '../session';

/**
 * A text that is sent to the agent as if the user had said it. The agent returns it as a subtitle,
 * which the app must not show.
 */
export const SILENCE_PROMPT = '(对方已经沉默了一段时间，你需要主动找个话题继续聊天。)';

/** Louder sounds count as speech. */
const MAX_SILENT_VOLUME = 10;
const PROMPT_CHECK_INTERVAL_MS = 2000;
const PROMPT_DELAY_MS = 10_000;
const INACTIVITY_CHECK_INTERVAL_MS = 5000;
const INACTIVITY_TIMEOUT_MS = 300_000;

/** Detects that neither side is talking, and that the user seems to have left the call. */
export class SilenceDetector {
  private lastSpeechAt = 0;
  /** When the agent began to listen; undefined while it thinks or speaks. */
  private listeningSince?: number;
  private lastPromptAt = 0;

  /** Records the volume of the user's microphone. */
  recordVolume(volume: number): void {
    if (volume > MAX_SILENT_VOLUME) this.lastSpeechAt = Date.now();
  }

  recordAgentState(state: AiDialogueState): void {
    this.listeningSince = state === AiDialogueState.Listening ? Date.now() : undefined;
  }

  /**
   * Calls `onSilence` after every ten seconds of silence on both sides, and `onInactive` when the
   * user has been silent for five minutes. Returns a function that stops the detection.
   */
  start(onSilence: () => void, onInactive: () => void): () => void {
    this.lastSpeechAt = Date.now();
    const silenceTimer = setInterval(() => {
      if (this.isSilent()) {
        this.lastPromptAt = Date.now();
        onSilence();
      }
    }, PROMPT_CHECK_INTERVAL_MS);

    let wasInactive = false;
    const inactivityTimer = setInterval(() => {
      const isInactive = Date.now() - this.lastSpeechAt >= INACTIVITY_TIMEOUT_MS;
      // Android pauses timers in the background. When the app returns, the first check may run
      // before the delayed volume events arrive. So wait for a second check.
      if (isInactive && wasInactive) onInactive();
      wasInactive = isInactive;
    }, INACTIVITY_CHECK_INTERVAL_MS);

    return () => {
      clearInterval(silenceTimer);
      clearInterval(inactivityTimer);
    };
  }

  private isSilent(): boolean {
    if (this.listeningSince === undefined) return false;
    const silentSince = Math.max(this.lastSpeechAt, this.listeningSince, this.lastPromptAt);
    return Date.now() - silentSince >= PROMPT_DELAY_MS;
  }
}

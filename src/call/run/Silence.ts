import { AiDialogueState } from '../session';

/** The agent takes it for words of the user, and repeats it as such. */
export const SILENCE_PROMPT = '(对方已经沉默了一段时间，你需要主动找个话题继续聊天。)';

/** A volume above it is speech. */
const VOICE_LEVEL = 10;
const PROMPT_CHECK_MS = 2000;
const PROMPT_AFTER_MS = 10_000;
const GONE_CHECK_MS = 5000;
const GONE_AFTER_MS = 300_000;

/** For how long nobody has said anything. */
export class Silence {
  private lastVoiceAt = 0;
  /** 0 while the agent does something else. */
  private listeningSince = 0;
  private promptedAt = 0;

  noteVolume(volume: number): void {
    if (volume > VOICE_LEVEL) this.lastVoiceAt = Date.now();
  }

  noteAgent(state: AiDialogueState): void {
    this.listeningSince = state === AiDialogueState.Listening ? Date.now() : 0;
  }

  /** Has the agent speak into the silence, and says when the user seems gone, until called off. */
  watch(prompt: () => void, onUserGone: () => void): () => void {
    this.lastVoiceAt = Date.now();
    let seemedGone = false;
    const timers = [
      setInterval(() => {
        const { lastVoiceAt, listeningSince, promptedAt } = this;
        const silentSince = Math.max(lastVoiceAt, listeningSince, promptedAt);
        if (!listeningSince || Date.now() - silentSince < PROMPT_AFTER_MS) return;
        this.promptedAt = Date.now();
        prompt();
      }, PROMPT_CHECK_MS),
      setInterval(() => {
        const seemsGone = Date.now() - this.lastVoiceAt >= GONE_AFTER_MS;
        // In the background an Android stops all timers. The first look after the return may come before
        // the volume of what was said meanwhile.
        if (seemsGone && seemedGone) onUserGone();
        seemedGone = seemsGone;
      }, GONE_CHECK_MS),
    ];
    return () => timers.forEach(clearInterval);
  }
}

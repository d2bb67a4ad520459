import { logger } from '@/core/diagnostics';
import { parseAiStateMessage, parseAiSubtitleMessage, type AiSubtitleMessage } from '../session';
import type { Call } from './Call';
import { SILENCE_PROMPT, type SilenceDetector } from './SilenceDetector';
import type { CallState, SubtitleEntry } from './types';

const MAX_SHOWN_SUBTITLES = 2;

/**
 * Returns a function that handles a message from the role's AI agent: what the agent is doing, or a
 * subtitle. Ignores all other messages.
 */
export function createAgentMessageHandler(
  { view }: Call,
  silenceDetector: SilenceDetector,
): (message: string) => void {
  return (message) => {
    const stateMessage = parseAiStateMessage(message);
    if (stateMessage) {
      const { state, roundid } = stateMessage;
      logger.log('[TRTC] AI state', { state, roundid });
      silenceDetector.recordAgentState(state);
      view.change({ aiState: state });
      return;
    }
    const subtitle = parseAiSubtitleMessage(message);
    // When both sides are silent, the app asks the role for a new topic on the user's behalf. Do
    // not show this request as a subtitle.
    if (!subtitle || subtitle.text === SILENCE_PROMPT) return;
    view.change(addSubtitle(view.getState(), subtitle));
  };
}

/** Adds a subtitle to the visible subtitles and, if its text is complete, to the transcript. */
function addSubtitle(
  { subtitles, transcript }: CallState,
  { roundid, sender, text, end }: AiSubtitleMessage,
): Partial<CallState> {
  const entry = { roundid, sender, text, end };
  return {
    subtitles: addOrReplaceSubtitle(subtitles, entry).slice(-MAX_SHOWN_SUBTITLES),
    transcript: end ? addOrReplaceSubtitle(transcript, entry) : transcript,
  };
}

/**
 * The AI agent sends each subtitle several times while its text grows. So replace the entry with
 * the same speaker and round.
 */
function addOrReplaceSubtitle(entries: SubtitleEntry[], entry: SubtitleEntry): SubtitleEntry[] {
  const isSame = ({ roundid, sender }: SubtitleEntry) =>
    roundid === entry.roundid && sender === entry.sender;
  if (!entries.some(isSame)) return [...entries, entry];
  return entries.map((other) => (isSame(other) ? entry : other));
}

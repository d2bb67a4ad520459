import type { AiSubtitleMessage } from '../session';
import type { CallState, SubtitleEntry } from './types';

const MAX_SHOWN_SUBTITLES = 2;

type SubtitleState = Pick<CallState, 'subtitles' | 'transcript'>;

/**
 * Adds or updates a subtitle. If its text is complete, also adds the subtitle to the transcript.
 */
export function addSubtitle(
  { subtitles, transcript }: SubtitleState,
  { roundid, sender, text, end }: AiSubtitleMessage,
): SubtitleState {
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

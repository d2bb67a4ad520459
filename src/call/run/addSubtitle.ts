import type { AiSubtitleMessage } from '../session';
import type { CallState, SubtitleEntry } from './types';

const SHOWN = 2;

/** A later text of the same speaker in the same round takes the place of the earlier one. */
function put(entries: SubtitleEntry[], entry: SubtitleEntry): SubtitleEntry[] {
  const isSame = ({ roundid, sender }: SubtitleEntry) =>
    roundid === entry.roundid && sender === entry.sender;
  return entries.some(isSame)
    ? entries.map((one) => (isSame(one) ? entry : one))
    : [...entries, entry];
}

/** What was said joins what is shown and, said to its end, what is remembered of the call. */
export function addSubtitle(
  { subtitles, transcript }: Pick<CallState, 'subtitles' | 'transcript'>,
  { roundid, sender, text, end }: AiSubtitleMessage,
): Pick<CallState, 'subtitles' | 'transcript'> {
  const entry = { roundid, sender, text, end };
  return {
    subtitles: put(subtitles, entry).slice(-SHOWN),
    transcript: end ? put(transcript, entry) : transcript,
  };
}

import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';

/** Removes the role's name from the beginning of lines, as in "Noa: Hi" or "**Noa:** Hi". */
export function removeSpeakerName(text: string, name: string): string {
  const trimmedName = name.trim();
  // The replacement is slow for long texts, so skip it if the text does not contain the name.
  if (!trimmedName || !text.includes(trimmedName)) return text;
  return text.replace(
    REPAIRABLE_REPLY_FORMAT_ERRORS.speakerName.pattern,
    (lineStart, speaker: string) => (speaker.trim() === trimmedName ? '' : lineStart),
  );
}

import { HABITS } from './habits';

/** Removes the role's name from the beginning of lines, as in "Noa: Hi" or "**Noa:** Hi". */
export function withoutSpeaker(text: string, name: string): string {
  const own = name.trim();
  // The replacement is slow for long texts, so skip it if it is not needed.
  if (!own || !text.includes(own)) return text;
  return text.replace(HABITS.speaker.pattern, (lineStart, speaker: string) =>
    speaker.trim() === own ? '' : lineStart,
  );
}

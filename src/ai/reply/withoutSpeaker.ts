import { HABITS } from './habits';

/** The words alone where a role's lines begin as in a script: "Noa: Hi", "**Noa:** Hi". */
export function withoutSpeaker(text: string, name: string): string {
  const own = name.trim();
  // Few texts have it, and long ones are not to be felt.
  if (!own || !text.includes(own)) return text;
  return text.replace(HABITS.speaker.pattern, (start, speaker: string) =>
    speaker.trim() === own ? '' : start,
  );
}

const SPEAKER = /^\*{0,2}([^:：*\n]+)\*{0,2}[:：]\*{0,2}[^\S\n]*/gm;

/** The words alone where a role's lines begin as in a script: "Noa: Hi", "**Noa:** Hi". */
export const withoutSpeaker = (text: string, name: string): string =>
  text.replace(SPEAKER, (start, speaker: string) =>
    speaker.trim() === name.trim() ? '' : start,
  ) || text;

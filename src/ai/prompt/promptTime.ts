const inChinese = (time: number, options: Intl.DateTimeFormatOptions): string =>
  // Not `hour12: false`, by which the hour after midnight is the 24th.
  new Date(time).toLocaleString('zh-TW', { ...options, hourCycle: 'h23' });

const CLOCK = { hour: '2-digit', minute: '2-digit' } as const;

/** The time of day as prompts tell it: "09:05". */
export const formatPromptTime = (time = Date.now()): string => inChinese(time, CLOCK);

/** Day and time as prompts tell them: "2026/1/31 21:05". */
export const formatPromptDateTime = (time: number): string =>
  inChinese(time, { year: 'numeric', month: 'numeric', day: 'numeric', ...CLOCK });

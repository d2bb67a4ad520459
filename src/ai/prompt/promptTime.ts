import { formatTime } from '@/core/i18n/formatTime';

/** The time of day as prompts tell it: "09:05". */
export const formatPromptTime = (time = Date.now()): string => formatTime(time, 'HH:mm');

/** Day and time as prompts tell them: "2026/1/31 21:05". */
export const formatPromptDateTime = (time: number): string => formatTime(time, 'YYYY/M/D HH:mm');

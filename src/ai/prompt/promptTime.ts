import { formatTime } from '@/core/i18n/formatTime';

/** Formats a time of day for a prompt, such as "09:05". */
export const formatPromptTime = (time = Date.now()): string => formatTime(time, 'HH:mm');

export const formatPromptDateTime = (time: number): string => formatTime(time, 'YYYY/M/D HH:mm');

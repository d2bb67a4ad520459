import { truncate } from '@/core/app';

export const MAX_VOICE_NAME_LENGTH = 20;

export const truncateVoiceName = (name: string): string => truncate(name, MAX_VOICE_NAME_LENGTH);

import { truncate } from '@/core/app';

export const MAX_NAME_LENGTH = 20;

export const cutName = (name: string): string => truncate(name, MAX_NAME_LENGTH);

export const MAX_NAME_LENGTH = 20;

export const cutName = (name: string): string => name.slice(0, MAX_NAME_LENGTH);

import { twMerge } from 'tailwind-merge';

/** Joins class names. A later class overrides earlier ones that set the same style. */
export const cn = (...classes: unknown[]): string =>
  twMerge(classes.filter((name): name is string => typeof name === 'string' && name !== ''));

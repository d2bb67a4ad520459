import { twMerge } from 'tailwind-merge';

/** Joins class names; a later class overrides an earlier one of the same kind. */
export const cn = (...classes: unknown[]): string =>
  twMerge(classes.filter((name): name is string => typeof name === 'string' && name !== ''));

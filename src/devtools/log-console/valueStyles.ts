/*
 * Maps the type of a logged value to the text classes that colour it, with separate colours for
 * dark mode where the light one is given as a fixed value.
 */
import { DANGER_TEXT_CLASS } from '@/ui/kit';
import type { LoggedValueType } from './loggedValues';

export const MUTED_CLASS = 'text-text/60';
export const PROPERTY_NAME_CLASS = 'text-[#7A3E9D] dark:text-[#D9A8F0]';
const DEFAULT_VALUE_CLASS = 'text-text';

const VALUE_TYPE_TO_CLASS: Partial<Record<LoggedValueType, string>> = {
  null: MUTED_CLASS,
  undefined: MUTED_CLASS,
  string: 'text-[#1F7A35] dark:text-success',
  number: 'text-[#1B62B5] dark:text-info',
  boolean: 'text-[#A34A12] dark:text-hit',
  bigint: 'text-[#12707A] dark:text-[#7FD6DE]',
  symbol: 'text-[#8A5A00] dark:text-gold',
  function: 'text-[#8A5A00] dark:text-gold',
  date: 'text-[#B0307A] dark:text-primary',
  error: DANGER_TEXT_CLASS,
};

/**
 * Arrays, maps, sets and plain objects have no entry above, so they get the default text colour.
 */
export const getValueStyle = (type: LoggedValueType): string =>
  VALUE_TYPE_TO_CLASS[type] ?? DEFAULT_VALUE_CLASS;

import type { RefObject } from 'react';
import type { TextInput } from 'react-native';

export interface Selection {
  start: number;
  end: number;
}

export interface ComposerFieldProps {
  ref: RefObject<TextInput | null>;
  value: string;
  onChangeText: (text: string) => void;
  /** Places the cursor, until the user moves it. */
  selection?: Selection;
  onMoveCursor: (selection: Selection) => void;
  onSubmit: () => void;
  onFocus: () => void;
  onBlur: () => void;
  /** The user has just asked for the field, which was not there. */
  autoFocus: boolean;
  placeholder: string;
}

/** What is longer scrolls. */
export const MOST_LINES = 5;

/**
 * Text scrolls through a padding but not through a border, so that no half line shows above the
 * others.
 */
export const FIELD_SHAPE =
  'min-h-11 border-y-[11px] border-transparent pl-4 pr-1 py-0 text-[16px] leading-[21px]';

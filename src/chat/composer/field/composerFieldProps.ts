import type { RefObject } from 'react';
import type { TextInput } from 'react-native';

export interface TextSelection {
  start: number;
  end: number;
}

export interface ComposerFieldProps {
  ref: RefObject<TextInput | null>;
  value: string;
  onChangeText: (text: string) => void;
  /**
   * Where to place the cursor, for example after the app has inserted a text. Undefined once the
   * user has moved the cursor.
   */
  selection?: TextSelection;
  onMoveCursor: (selection: TextSelection) => void;
  onSubmit: () => void;
  onFocus: () => void;
  onBlur: () => void;
  autoFocus: boolean;
  placeholder: string;
}

/** The field grows up to this number of lines. Longer texts scroll. */
export const MAX_FIELD_LINES = 5;

/**
 * The classes of the text field. Text that scrolls out of the field would stay visible in its
 * padding, so the field has a transparent border instead.
 */
export const TEXT_FIELD_CLASSES =
  'min-h-11 border-y-[11px] border-transparent pl-4 pr-1 py-0 text-[16px] leading-[21px]';

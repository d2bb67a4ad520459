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

/** Five lines; what is longer scrolls. */
export const FIELD_SHAPE = 'min-h-11 max-h-32 pl-4 pr-1 py-[11px] text-[16px] leading-[21px]';

import type { TextProps, TextStyle } from 'react-native';

export interface FittedTextProps extends Omit<TextProps, 'style'> {
  /** Set the font size with `className`, because browsers overwrite it here. */
  style?: Omit<TextStyle, 'fontSize'>;
}

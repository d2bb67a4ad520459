import type { TextProps, TextStyle } from 'react-native';

export interface FittedTextProps extends Omit<TextProps, 'style'> {
  /** Set the font size with `className`. On the web, the component overwrites `style.fontSize`. */
  style?: Omit<TextStyle, 'fontSize'>;
}

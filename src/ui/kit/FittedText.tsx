import { Text } from 'react-native';
import type { FittedTextProps } from './fittedTextProps';

/** One line of text that shrinks until it fits, down to `minimumFontScale` of its size. */
export const FittedText = (props: FittedTextProps) => (
  <Text numberOfLines={1} adjustsFontSizeToFit allowFontScaling={false} {...props} />
);

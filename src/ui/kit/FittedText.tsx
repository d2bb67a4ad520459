import { Text, type TextProps } from 'react-native';

/** One line of text that shrinks until it fits, down to `minimumFontScale` of its size. */
export const FittedText = (props: TextProps) => (
  <Text numberOfLines={1} adjustsFontSizeToFit allowFontScaling={false} {...props} />
);

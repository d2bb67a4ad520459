import type { TextProps } from 'react-native';

/** Tells the lines into which a text has been laid out, up to one more than wanted. */
export const hearLines = (
  most: number,
  report: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout' | 'onLayout'> => ({
  onTextLayout: ({ nativeEvent }) =>
    report(nativeEvent.lines.slice(0, most + 1).map(({ text }) => text)),
});

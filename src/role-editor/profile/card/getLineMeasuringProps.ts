import type { TextProps } from 'react-native';

/**
 * Returns props that make a `Text` report its lines. `report` gets up to `maxLines` + 1 lines, so
 * that the caller can see whether the text is too long.
 */
export const getLineMeasuringProps = (
  maxLines: number,
  report: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout' | 'onLayout'> => ({
  onTextLayout: ({ nativeEvent }) =>
    report(nativeEvent.lines.slice(0, maxLines + 1).map(({ text }) => text)),
});

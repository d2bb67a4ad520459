import type { TextProps } from 'react-native';

/**
 * Returns props for a `Text`. After the layout, `report` receives the lines of the text, but at most
 * `maxLines` + 1 lines. The additional line shows that the text is longer than `maxLines`.
 */
export const getLineMeasuringProps = (
  maxLines: number,
  report: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout' | 'onLayout'> => ({
  onTextLayout: ({ nativeEvent }) =>
    report(nativeEvent.lines.slice(0, maxLines + 1).map(({ text }) => text)),
});

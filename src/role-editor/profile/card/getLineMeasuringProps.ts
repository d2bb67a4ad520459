import type { TextProps } from 'react-native';

/**
 * Returns props for a `Text`. After the layout, they pass the text's lines to `report`, but at most
 * `maxLines` + 1 lines. If the additional line is reported, the text is longer than `maxLines`.
 */
export const getLineMeasuringProps = (
  maxLines: number,
  report: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout' | 'onLayout'> => ({
  onTextLayout: ({ nativeEvent }) =>
    report(nativeEvent.lines.slice(0, maxLines + 1).map(({ text }) => text)),
});

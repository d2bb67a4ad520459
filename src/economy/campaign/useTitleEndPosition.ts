import { useState } from 'react';
import type { TextProps } from 'react-native';
import { isSameLastLineLayout, type TitleEndPosition } from './lastLine';

/**
 * Returns the position of the last line of a text. Pass the returned `textProps` to the text
 * element.
 */
export function useTitleEndPosition(): { line?: TitleEndPosition; textProps: TextProps } {
  const [line, setLine] = useState<TitleEndPosition>();
  const onTextLayout: TextProps['onTextLayout'] = ({ nativeEvent }) => {
    const last = nativeEvent.lines.at(-1);
    if (!last) return;
    const { x, y, width, height } = last;
    const newLine = { x, y, width, height };
    setLine((current) => (isSameLastLineLayout(current, newLine) ? current : newLine));
  };
  return { line, textProps: { onTextLayout } };
}

import { useState } from 'react';
import type { TextProps } from 'react-native';
import { isSameLine, type LastLine } from './lastLine';

/** Returns the position of a text's last line. Pass `textProps` to that text. */
export function useLastLine(): { line?: LastLine; textProps: TextProps } {
  const [line, setLine] = useState<LastLine>();
  const onTextLayout: TextProps['onTextLayout'] = ({ nativeEvent }) => {
    const last = nativeEvent.lines.at(-1);
    if (!last) return;
    const { x, y, width, height } = last;
    const newLine = { x, y, width, height };
    setLine((current) => (isSameLine(current, newLine) ? current : newLine));
  };
  return { line, textProps: { onTextLayout } };
}

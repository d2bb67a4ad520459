import { useRef, useState } from 'react';
import { isSameLastLineLayout, type TitleEndPosition } from './lastLine';

/**
 * Returns the position of the last line of a title, so that a button can follow the last word.
 * Browsers do not report the lines of a text, so measure the rectangles of its content.
 */
export function useTitleEndPosition() {
  const text = useRef<HTMLElement>(null);
  const [line, setLine] = useState<TitleEndPosition>();

  const onLayout = () => {
    if (!text.current) return;
    const words = document.createRange();
    words.selectNodeContents(text.current);
    const last = Array.from(words.getClientRects()).at(-1);
    if (!last) return;
    const textBox = text.current.getBoundingClientRect();
    const { width, height } = last;
    const newLine = { x: last.left - textBox.left, y: last.top - textBox.top, width, height };
    setLine((current) => (isSameLastLineLayout(current, newLine) ? current : newLine));
  };
  return { line, textProps: { ref: text as never, onLayout } };
}

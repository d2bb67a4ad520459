import { useRef, useState } from 'react';
import { isSameLine, type LastLine } from './lastLine';

/** Browsers do not report the lines of a text, so this uses the rectangles of its content. */
export function useLastLine() {
  const text = useRef<HTMLElement>(null);
  const [line, setLine] = useState<LastLine>();

  const onLayout = () => {
    if (!text.current) return;
    const words = document.createRange();
    words.selectNodeContents(text.current);
    const last = Array.from(words.getClientRects()).at(-1);
    if (!last) return;
    const box = text.current.getBoundingClientRect();
    const { width, height } = last;
    const next = { x: last.left - box.left, y: last.top - box.top, width, height };
    setLine((known) => (isSameLine(known, next) ? known : next));
  };
  return { line, textProps: { ref: text as never, onLayout } };
}

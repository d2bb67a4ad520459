import type { TextProps } from 'react-native';

/**
 * Splits the text of an element into its lines. Browsers do not report lines, so this compares the
 * vertical positions of the characters.
 */
function readTextLines(element: Element, maxLines: number): string[] {
  const { top } = element.getBoundingClientRect();
  // Read the line height from the element, because it depends on the browser's text size.
  const lineHeight = parseFloat(getComputedStyle(element).lineHeight);
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  const lines = [''];
  while (texts.nextNode()) {
    const node = texts.currentNode as Text;
    let start = 0;
    for (const character of node.data) {
      range.setStart(node, start);
      start += character.length;
      range.setEnd(node, start);
      const characterRect = range.getBoundingClientRect();
      const middleY = characterRect.top + characterRect.height / 2 - top;
      const isBelow = middleY > lines.length * lineHeight;
      if (character === '\n' || isBelow) lines.push('');
      if (character !== '\n') lines[lines.length - 1] += character;
      if (lines.length > maxLines) return lines;
    }
  }
  return lines;
}

/**
 * Returns props that make a `Text` report its lines. `report` gets up to `maxLines` + 1 lines, so
 * that the caller can see whether the text is too long.
 */
export const getLineMeasuringProps = (
  maxLines: number,
  report: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout' | 'onLayout'> => ({
  onLayout: ({ nativeEvent }) => {
    // In browsers, the event contains the DOM element, although its type lacks this property.
    const { target } = nativeEvent as unknown as { target: Element };
    report(readTextLines(target, maxLines));
  },
});

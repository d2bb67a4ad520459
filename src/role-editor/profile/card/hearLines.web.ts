import type { TextProps } from 'react-native';

/** Browsers name no lines, but they tell where each character stands. */
function readLines(element: Element, most: number): string[] {
  const { top } = element.getBoundingClientRect();
  // It grows with the size that the browser's user has chosen for texts.
  const lineHeight = parseFloat(getComputedStyle(element).lineHeight);
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  const lines = [''];
  while (texts.nextNode()) {
    const node = texts.currentNode as Text;
    let start = 0;
    for (const character of node.data) {
      range.setStart(node, start);
      range.setEnd(node, (start += character.length));
      const place = range.getBoundingClientRect();
      const middle = place.top + place.height / 2 - top;
      const isBelow = middle > lines.length * lineHeight;
      if (character === '\n' || isBelow) lines.push('');
      if (character !== '\n') lines[lines.length - 1] += character;
      if (lines.length > most) return lines;
    }
  }
  return lines;
}

/** Tells the lines into which a text has been laid out, up to one more than wanted. */
export const hearLines = (
  most: number,
  report: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout' | 'onLayout'> => ({
  onLayout: ({ nativeEvent }) =>
    report(readLines((nativeEvent as unknown as { target: Element }).target, most)),
});

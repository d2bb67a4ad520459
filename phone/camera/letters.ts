import type { Any } from '../device/Any';
import type { View } from '../device/View';

/** Widths of letters as parts of the font's size: of the usual font by weight, and of the app's own fonts. */
export type Letters = Record<string, Record<string, number>>;

export interface Run {
  text: string;
  style: Record<string, Any>;
}

const INHERITED = /^(color|font|letterSpacing|lineHeight|textDecoration|textTransform)/;

/** A text with all its inner texts, each with what it inherits. */
export function runsOf(view: View, above: Record<string, Any> = {}): Run[] {
  if (view.name === 'RCTRawText') return [{ text: String(view.props.text ?? ''), style: above }];
  const own = Object.entries(view.props).filter(([name]) => INHERITED.test(name));
  const style = { ...above, ...Object.fromEntries(own) };
  return view.children.flatMap((child) => runsOf(child, style));
}

const isBold = ({ fontWeight = 400 }: Record<string, Any>): boolean =>
  fontWeight === 'bold' || Number(fontWeight) >= 600;

/** How large a text becomes: words go to the next line as a whole, and long ones are cut. */
export function createMeasure(letters: Letters) {
  return (view: View, most: number): { width: number; height: number } => {
    const heights: number[] = [];
    let [widest, line, tallest] = [0, 0, 0];
    const end = (width = line) => {
      widest = Math.max(widest, width);
      heights.push(tallest || 17);
      line = 0;
    };
    for (const { text, style } of runsOf(view)) {
      const { fontSize = 14, lineHeight = fontSize * 1.2, letterSpacing = 0 } = style;
      const widths = letters[style.fontFamily] ?? letters[isBold(style) ? 'bold' : 'regular']!;
      for (const word of text.match(/\n|[\u2e80-\uffef]|[^\s\u2e80-\uffef]+|[^\S\n]+/g) ?? []) {
        const width = Array.from(word).reduce(
          (sum, letter) => sum + (widths[letter] ?? 1) * fontSize + letterSpacing,
          0,
        );
        if (word === '\n') {
          tallest = Math.max(tallest, lineHeight);
          end();
          tallest = 0;
          continue;
        }
        if (line > 0 && line + width > most + 0.1 && word.trim()) {
          end();
          tallest = 0;
        }
        tallest = Math.max(tallest, lineHeight);
        line += width;
        while (line > most + 0.1 && word.trim()) {
          const rest = line - most;
          end(most);
          line = rest;
        }
      }
    }
    end();
    const shown = heights.slice(0, view.props.numberOfLines || heights.length);
    return {
      width: Math.min(most, Math.ceil(widest * 3) / 3),
      height: shown.reduce((sum, one) => sum + one, 0),
    };
  };
}

import type { NativeValue } from './NativeValue';
import type { TextMeasurer } from './layout';
import { process } from './node';
import type { SimulatedView } from './SimulatedView';

type Style = Record<string, NativeValue>;

export interface TextRun {
  text: string;
  style: Style;
}

/** The system's text size as a factor. iPhones offer 0.823 to 3.571. */
export const SYSTEM_FONT_SCALE = Number(process.env.LETTERS ?? 1);

/** Default line heights of the fonts, relative to the font size. */
const LINE_HEIGHTS: Record<string, number> = {
  system: 1.193359375,
  SpaceMono: 1.481,
  Quicksand: 1.25,
  JingNanBoBo: 1.25,
  ChillReunion: 1.25,
};

const INHERITED_STYLE_PATTERN =
  /^(allowFontScaling|color|font|letterSpacing|lineHeight|maxFont|textDecoration|textTransform)/;

/** Applies the system's text size to a style. */
export function applySystemFontScale(style: Style): Style {
  const { fontFamily = 'system', fontSize = 14, maxFontSizeMultiplier: maxScale = 0 } = style;
  const wanted = maxScale >= 1 ? Math.min(maxScale, SYSTEM_FONT_SCALE) : SYSTEM_FONT_SCALE;
  const scale = style.allowFontScaling === false ? 1 : wanted;
  const lineHeight =
    style.lineHeight ?? fontSize * (LINE_HEIGHTS[fontFamily] ?? LINE_HEIGHTS.system!);
  return { ...style, fontSize: fontSize * scale, lineHeight: lineHeight * scale };
}

/**
 * Splits a text into parts that each have a single style. A text can contain nested texts, for
 * example a bold word.
 */
export function getTextRuns(view: SimulatedView, inheritedStyle: Style = {}): TextRun[] {
  if (view.name === 'RCTRawText') {
    return [{ text: String(view.props.text ?? ''), style: applySystemFontScale(inheritedStyle) }];
  }
  const own = Object.entries(view.props).filter(([name]) => INHERITED_STYLE_PATTERN.test(name));
  const style = { ...inheritedStyle, ...Object.fromEntries(own) };
  return view.children.flatMap((child) => getTextRuns(child, style));
}

/**
 * Creates a function that computes the size of a text. Lines break between words, and a word that
 * is too long is cut off.
 */
export function createTextMeasurer(widthOf: (word: string, style: Style) => number): TextMeasurer {
  return (view, maxScale) => {
    const heights: number[] = [];
    let [widest, line, tallest] = [0, 0, 0];
    const end = (width = line) => {
      widest = Math.max(widest, width);
      heights.push(tallest || 17);
      line = 0;
    };
    for (const { text, style } of getTextRuns(view)) {
      for (const word of text.match(/\n|[\u2e80-\uffef]|[^\s\u2e80-\uffef]+|[^\S\n]+/g) ?? []) {
        if (word === '\n') {
          tallest = Math.max(tallest, style.lineHeight);
          end();
          tallest = 0;
          continue;
        }
        const width = widthOf(word, style);
        if (line > 0 && line + width > maxScale + 0.1 && word.trim()) {
          end();
          tallest = 0;
        }
        tallest = Math.max(tallest, style.lineHeight);
        line += width;
        while (line > maxScale + 0.1 && word.trim()) {
          const rest = line - maxScale;
          end(maxScale);
          line = rest;
        }
      }
    }
    end();
    const shown = heights.slice(0, view.props.numberOfLines || heights.length);
    return {
      width: Math.min(maxScale, Math.ceil(widest * 3) / 3),
      height: shown.reduce((sum, one) => sum + one, 0),
    };
  };
}

/**
 * Estimates sizes without a font: Chinese, Japanese and Korean characters are as wide as the font
 * size, and Latin letters are 0.55 times as wide.
 */
export const estimateTextSize = createTextMeasurer(
  (word, { fontSize }) => (/[\u2e80-\uffef]/.test(word) ? 1 : word.length * 0.55) * fontSize,
);

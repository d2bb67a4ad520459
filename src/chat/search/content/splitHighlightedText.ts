import { findQueryMatches } from './findQueryMatches';

export interface HighlightedTextPiece {
  text: string;
  isMatch: boolean;
}

/** Splits a text into pieces that match the query and pieces that do not. */
export function splitHighlightedText(text: string, query: string): HighlightedTextPiece[] {
  const pieces: HighlightedTextPiece[] = [];
  let position = 0;
  for (const { start, end } of findQueryMatches(text, query)) {
    pieces.push({ text: text.slice(position, start), isMatch: false });
    pieces.push({ text: text.slice(start, end), isMatch: true });
    position = end;
  }
  pieces.push({ text: text.slice(position), isMatch: false });
  return pieces.filter((piece) => piece.text);
}

import { findMatches } from './findMatches';

export interface HighlightedTextPiece {
  text: string;
  matched: boolean;
}

/** Splits a text at the matches of the query. */
export function splitHighlightedText(text: string, query: string): HighlightedTextPiece[] {
  const pieces: HighlightedTextPiece[] = [];
  let position = 0;
  for (const { start, end } of findMatches(text, query)) {
    pieces.push({ text: text.slice(position, start), matched: false });
    pieces.push({ text: text.slice(start, end), matched: true });
    position = end;
  }
  pieces.push({ text: text.slice(position), matched: false });
  return pieces.filter((piece) => piece.text);
}

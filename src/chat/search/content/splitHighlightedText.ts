import { findMatches } from './findMatches';

export interface HighlightedTextPiece {
  text: string;
  matched: boolean;
}

/** Cuts a text where the words that were searched for begin and end. */
export function splitHighlightedText(text: string, query: string): HighlightedTextPiece[] {
  const pieces: HighlightedTextPiece[] = [];
  let at = 0;
  for (const { start, end } of findMatches(text, query)) {
    pieces.push({ text: text.slice(at, start), matched: false });
    pieces.push({ text: text.slice(start, end), matched: true });
    at = end;
  }
  pieces.push({ text: text.slice(at), matched: false });
  return pieces.filter((piece) => piece.text);
}

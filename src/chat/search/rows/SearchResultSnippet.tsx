import { Text } from 'react-native';
import { getTextScale } from '@/ui/theme/textScale';
import { buildChatSearchSnippet } from '../content/buildChatSearchSnippet';
import { splitHighlightedText } from '../content/splitHighlightedText';
import { useSearchScreenColors } from './useSearchScreenColors';

const FONT_SIZE = 14;
/** The width of a Latin letter, as a fraction of the font size. */
const LETTER_WIDTH_PER_FONT_SIZE = 0.5;
const LETTER_COUNT_SAFETY_MARGIN = 2;
const MIN_LETTER_COUNT = 8;

const getMaxLetterCount = (width: number): number =>
  Math.max(
    MIN_LETTER_COUNT,
    Math.floor(width / (FONT_SIZE * getTextScale() * LETTER_WIDTH_PER_FONT_SIZE)) -
      LETTER_COUNT_SAFETY_MARGIN,
  );

interface SearchResultSnippetProps {
  text: string;
  query: string;
  /** The available width, in points. */
  width: number;
}

/** One line of a message, in which the query is highlighted. */
export function SearchResultSnippet({ text, query, width }: SearchResultSnippetProps) {
  const { highlight } = useSearchScreenColors();
  const pieces = splitHighlightedText(
    buildChatSearchSnippet(text, query, getMaxLetterCount(width)),
    query,
  );
  return (
    <Text numberOfLines={1} className="text-[14px] leading-5 text-text">
      {pieces.map((piece, index) =>
        piece.isMatch ? (
          <Text key={index} className="font-semibold" style={{ color: highlight }}>
            {piece.text}
          </Text>
        ) : (
          piece.text
        ),
      )}
    </Text>
  );
}

import { Text } from 'react-native';
import { getTextScale } from '@/ui/theme/textScale';
import { buildChatSearchSnippet } from '../content/buildChatSearchSnippet';
import { splitHighlightedText } from '../content/splitHighlightedText';
import { useSearchColors } from './useSearchColors';

const FONT_SIZE = 14;
/** The width of a Latin letter is about half of the font size. */
const UNITS_PER_POINT = 0.5;
const RESERVED_UNITS = 2;
const MIN_UNITS = 8;

const getSnippetUnits = (width: number): number =>
  Math.max(
    MIN_UNITS,
    Math.floor(width / (FONT_SIZE * getTextScale() * UNITS_PER_POINT)) - RESERVED_UNITS,
  );

interface SnippetProps {
  text: string;
  query: string;
  /** The available width in points. */
  width: number;
}

/** One line of a message, with the matches highlighted. */
export function Snippet({ text, query, width }: SnippetProps) {
  const { highlight } = useSearchColors();
  const pieces = splitHighlightedText(
    buildChatSearchSnippet(text, query, getSnippetUnits(width)),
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

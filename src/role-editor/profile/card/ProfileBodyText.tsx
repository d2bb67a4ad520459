import { Fragment } from 'react';
import { Text, type TextProps } from 'react-native';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { withParagraphGaps, type ProfileSection } from './profileTexts';

interface ProfileBodyTextProps {
  sections: ProfileSection[];
  /** The maximum number of lines. If missing, the whole text is shown. */
  lines?: number;
  /**
   * The part of the text that fits into `lines`. If set, only this part is shown, followed by "…".
   */
  shortenedText?: string;
  layout?: Pick<TextProps, 'onTextLayout' | 'onLayout'>;
}

const TITLE_COLORS = { light: '#CC2A62', dark: FIGMA_COLOR_TOKENS.brand.primary };

/**
 * Shows all sections of the profile in a single `Text`, because `numberOfLines` cannot limit the
 * total number of lines of several `Text` components.
 */
export function ProfileBodyText({ sections, lines, shortenedText, layout }: ProfileBodyTextProps) {
  const { colorScheme } = useTheme();
  const renderTitle = (text: string) => (
    <Text
      className="text-[16px] font-medium leading-6"
      style={{ color: TITLE_COLORS[colorScheme] }}
    >
      {text}
    </Text>
  );

  const renderFullText = () =>
    sections.map((section, index) => (
      <Fragment key={section.key}>
        {index > 0 ? '\n\n' : ''}
        {renderTitle(section.title)}
        {`\n${withParagraphGaps(section.body)}`}
      </Fragment>
    ));
  const renderShortenedText = (text: string) => {
    const titles = new Set(sections.map((section) => section.title));
    return text.split('\n').map((line, index) => (
      <Fragment key={index}>
        {index > 0 ? '\n' : ''}
        {titles.has(line) ? renderTitle(line) : line}
      </Fragment>
    ));
  };

  return (
    <Text
      numberOfLines={lines}
      ellipsizeMode="tail"
      {...layout}
      className="text-[14px] leading-6"
      style={{ color: FIGMA_COLOR_TOKENS[colorScheme].linePrimary }}
    >
      {lines && shortenedText ? (
        <>
          {renderShortenedText(shortenedText)}
          {'…'}
        </>
      ) : (
        renderFullText()
      )}
    </Text>
  );
}

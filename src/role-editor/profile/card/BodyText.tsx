import { Fragment } from 'react';
import { Text, type TextProps } from 'react-native';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { withParagraphGaps, type ProfileSection } from './profileTexts';

interface BodyTextProps {
  sections: ProfileSection[];
  /** Shows no more than so many lines. */
  lines?: number;
  /** The lines to show as they were laid out, so that "…" follows the last word. */
  cut?: string;
  /** Hears how the text is laid out. */
  layout?: Pick<TextProps, 'onTextLayout' | 'onLayout'>;
}

const TITLE_COLORS = { light: '#CC2A62', dark: FIGMA_COLOR_TOKENS.brand.primary };

/** A role's longer texts, one below the other, as a single text. */
export function BodyText({ sections, lines, cut, layout }: BodyTextProps) {
  const { colorScheme } = useTheme();
  const title = (text: string) => (
    <Text
      className="text-[16px] font-medium leading-6"
      style={{ color: TITLE_COLORS[colorScheme] }}
    >
      {text}
    </Text>
  );

  const whole = () =>
    sections.map((section, index) => (
      <Fragment key={section.key}>
        {index > 0 ? '\n\n' : ''}
        {title(section.title)}
        {`\n${withParagraphGaps(section.body)}`}
      </Fragment>
    ));
  const cutLines = (text: string) => {
    const titles = new Set(sections.map((section) => section.title));
    return text.split('\n').map((line, index) => (
      <Fragment key={index}>
        {index > 0 ? '\n' : ''}
        {titles.has(line) ? title(line) : line}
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
      {lines && cut ? (
        <>
          {cutLines(cut)}
          {'…'}
        </>
      ) : (
        whole()
      )}
    </Text>
  );
}

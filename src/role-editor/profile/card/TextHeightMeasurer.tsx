import { memo } from 'react';
import { View, type LayoutChangeEvent } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import { CARD_SPACING, type CardBodyHeights } from './cardHeights';
import { ProfileBody } from './ProfileBody';
import { getLineMeasuringProps } from './getLineMeasuringProps';
import type { ProfileSection } from './profileTexts';

interface TextHeightMeasurerProps {
  sections: ProfileSection[];
  /** Changes whenever the texts in `sections` change, so that they are measured again. */
  contentKey: string;
  lines: number;
  shortenedText?: string;
  onMeasure: (version: keyof CardBodyHeights, event: LayoutChangeEvent) => void;
  onLines: (lines: string[]) => void;
}

/**
 * Renders the whole text and the shortened text invisibly, to measure their heights. Memoized,
 * because the texts may be long.
 */
export const TextHeightMeasurer = memo(
  function MeasuringCopies({
    sections,
    contentKey,
    lines,
    shortenedText,
    onMeasure,
    onLines,
  }: TextHeightMeasurerProps) {
    return (
      <View
        // Remount the texts when they change. Otherwise, `onLayout` would not be called for a new
        // text with the same height as the old text.
        key={contentKey}
        aria-hidden
        className="pointer-events-none absolute -top-[10000px] left-0 right-0 select-none opacity-0"
        style={{ paddingHorizontal: CARD_SPACING.side }}
      >
        <ProfileBody
          sections={sections}
          onLayout={(event) => onMeasure('whole', event)}
          layout={getLineMeasuringProps(ROLE_PROFILE_CARD.collapsedBodyMaxLines, onLines)}
        />
        <ProfileBody
          sections={sections}
          lines={lines}
          shortenedText={shortenedText}
          onLayout={(event) => onMeasure('shortened', event)}
        />
      </View>
    );
  },
  (before, after) =>
    before.contentKey === after.contentKey &&
    before.lines === after.lines &&
    before.shortenedText === after.shortenedText,
);

import { memo } from 'react';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import { CARD_SPACING, createHeightListener } from './cardHeights';
import { ProfileBody } from './ProfileBody';
import { getLineMeasuringProps } from './getLineMeasuringProps';
import type { ProfileSection } from './profileTexts';
import type { BodyMeasurements } from './useCardLayout';

interface TextHeightMeasurerProps {
  sections: ProfileSection[];
  /** Changes whenever the texts in `sections` change, so that they are measured again. */
  contentKey: string;
  maxLines: number;
  shortenedText: string;
  /** Called with one measurement at a time. */
  onMeasure: (measurement: Partial<BodyMeasurements>) => void;
}

/**
 * Measures the texts for `useCardLayout`, which provides all props except `sections`: renders the
 * whole text and the shortened text invisibly. Memoized, because the texts may be long.
 */
export const TextHeightMeasurer = memo(
  function MeasuringCopies({
    sections,
    contentKey,
    maxLines,
    shortenedText,
    onMeasure,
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
          onLayout={createHeightListener((wholeBody) => onMeasure({ wholeBody }))}
          layout={getLineMeasuringProps(ROLE_PROFILE_CARD.collapsedBodyMaxLines, (lines) =>
            onMeasure({ lines }),
          )}
        />
        <ProfileBody
          sections={sections}
          lines={maxLines}
          shortenedText={shortenedText}
          onLayout={createHeightListener((shortenedBody) => onMeasure({ shortenedBody }))}
        />
      </View>
    );
  },
  (before, after) =>
    before.contentKey === after.contentKey &&
    before.maxLines === after.maxLines &&
    before.shortenedText === after.shortenedText,
);

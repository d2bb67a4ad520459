import { useMemo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { CARD_SPACING, createHeightListener, type CardHeights } from './cardHeights';
import { ExpandableTexts } from './ExpandableTexts';
import { GlassBox } from './GlassBox';
import { ProfileBody } from './ProfileBody';
import { ProfileCardHeader } from './ProfileCardHeader';
import { buildSections, joinProfileTextsForComparison } from './profileTexts';
import { ScrollableContent } from './ScrollableContent';
import { TextHeightMeasurer } from './TextHeightMeasurer';
import { useCardLayout } from './useCardLayout';

export interface RoleProfileCardProps {
  profile: RoleProfileData;
  /** The height of the card in points. If missing, the card fills its parent. */
  height?: number;
  /**
   * The height that is available for the card. If there is little space, the shortened text has
   * fewer lines.
   */
  maxHeight?: number;
  /**
   * Whether the card can expand. If false, long texts stay shortened, and the button below them only
   * calls `onExpandedChange`.
   */
  expandable?: boolean;
  /**
   * Whether to show the whole text. Has no effect on short texts. If missing, the card itself
   * remembers whether the user has expanded it.
   */
  expanded?: boolean;
  /** Called when the user presses the button that expands or shortens the texts. */
  onExpandedChange?: (isExpanded: boolean) => void;
  /** Whether the expanded texts can be scrolled. */
  bodyScrollEnabled?: boolean;
  onHeightChange?: (heights: CardHeights) => void;
  onCreatorPress?: () => void;
  /** Content below the texts, for example a button. */
  footer?: ReactNode;
}

/** The card of a role's profile: a header, the role's texts, and an optional footer. */
export default function RoleProfileCard({
  profile,
  height,
  maxHeight = Infinity,
  expandable = true,
  expanded,
  onExpandedChange,
  bodyScrollEnabled = true,
  onHeightChange,
  onCreatorPress,
  footer,
}: RoleProfileCardProps) {
  const { t } = useTranslation();
  const sections = useMemo(() => buildSections(profile, t), [profile, t]);
  const contentKey = joinProfileTextsForComparison(sections);
  const hasTexts = sections.length > 0;
  const layout = useCardLayout({
    contentKey,
    hasBody: hasTexts,
    hasFooter: !!footer,
    maxHeight,
    onHeightChange,
  });
  const { maxLines, shortenedText } = layout;

  const header = (
    <ProfileCardHeader
      profile={profile}
      onCreatorPress={onCreatorPress}
      onLayout={createHeightListener(layout.setHeaderHeight)}
    />
  );
  const texts =
    layout.kind === 'shortenable' ? (
      <ExpandableTexts
        // Remount when the texts change, to reset whether the user has expanded them.
        key={contentKey}
        sections={sections}
        maxLines={maxLines}
        shortenedText={shortenedText}
        isExpandable={expandable}
        isExpanded={expanded}
        onExpandedChange={onExpandedChange}
        canScroll={bodyScrollEnabled}
      />
    ) : (
      <ProfileBody sections={sections} />
    );
  const headerAndTexts = (
    <>
      {header}
      {hasTexts ? texts : null}
    </>
  );

  return (
    <GlassBox
      radius={ROLE_PROFILE_CARD.radius}
      style={[
        height === undefined ? { flex: 1 } : { height },
        {
          paddingTop: CARD_SPACING.top,
          paddingHorizontal: CARD_SPACING.side,
          paddingBottom: CARD_SPACING.bottom,
        },
      ]}
    >
      {layout.kind === 'cramped' ? (
        <ScrollableContent>{headerAndTexts}</ScrollableContent>
      ) : (
        headerAndTexts
      )}
      {hasTexts ? (
        <TextHeightMeasurer
          sections={sections}
          contentKey={contentKey}
          maxLines={maxLines}
          shortenedText={shortenedText}
          onMeasure={layout.addBodyMeasurements}
        />
      ) : null}
      {/* The footer is outside the scroll views, so that it is always visible. */}
      {footer ? (
        <View
          onLayout={createHeightListener(layout.setFooterHeight)}
          style={{ marginTop: CARD_SPACING.footer }}
        >
          {footer}
        </View>
      ) : null}
    </GlassBox>
  );
}

import { useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { CARD_SPACING, type CardHeights } from './cardHeights';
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

  /** The key of the texts that the user has expanded. Only used if `expanded` is missing. */
  const [expandedContentKey, setExpandedContentKey] = useState<string>();
  const isExpanded = expandable && (expanded ?? expandedContentKey === contentKey);
  const toggleExpanded = () => {
    if (expandable) setExpandedContentKey(isExpanded ? undefined : contentKey);
    onExpandedChange?.(!isExpanded);
  };

  const texts =
    layout.kind === 'shortenable' ? (
      <ExpandableTexts
        // Remount when the texts change, so that new texts are not scrolled.
        key={contentKey}
        sections={sections}
        maxLines={layout.maxLines}
        shortenedText={layout.shortenedText}
        isExpanded={isExpanded}
        canScroll={bodyScrollEnabled}
        onToggle={toggleExpanded}
      />
    ) : (
      <ProfileBody sections={sections} />
    );
  const headerAndTexts = (
    <>
      <ProfileCardHeader
        profile={profile}
        onCreatorPress={onCreatorPress}
        onLayout={layout.onHeaderLayout}
      />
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
      {hasTexts ? <TextHeightMeasurer sections={sections} {...layout.measurerProps} /> : null}
      {/* The footer is outside the scroll views, so that it is always visible. */}
      {footer ? (
        <View onLayout={layout.onFooterLayout} style={{ marginTop: CARD_SPACING.footer }}>
          {footer}
        </View>
      ) : null}
    </GlassBox>
  );
}

import { useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { CARD_SPACING, type CardHeights } from './cardHeights';
import { ProfileBody } from './ProfileBody';
import { ExpandButton } from './ExpandButton';
import { ProfileCardHeader } from './ProfileCardHeader';
import { GlassBox } from './GlassBox';
import { TextHeightMeasurer } from './TextHeightMeasurer';
import { buildSections, joinProfileTextsForComparison, type ProfileSection } from './profileTexts';
import { ScrollableContent } from './ScrollableContent';
import { useCardHeights } from './useCardHeights';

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
  /** Called when the user presses the button below a long text. */
  onExpandedChange?: (isExpanded: boolean) => void;
  /** Whether an expanded text can be scrolled. */
  bodyScrollEnabled?: boolean;
  onHeightChange?: (heights: CardHeights) => void;
  onCreatorPress?: () => void;
  /** Content below the texts, for example a button. */
  footer?: ReactNode;
}

interface ProfileTextsProps {
  sections: ProfileSection[];
  /** Whether the texts are long enough to be shortened. If not, there is no button below them. */
  isShortenable: boolean;
  isExpanded: boolean;
  canScroll: boolean;
  maxLines: number;
  shortenedText: string;
  onExpandedChange: (isExpanded: boolean) => void;
}

/** The role's texts. Long texts are shortened until the user presses the button below them. */
function ProfileTexts({
  sections,
  isShortenable,
  isExpanded,
  canScroll,
  maxLines,
  shortenedText,
  onExpandedChange,
}: ProfileTextsProps) {
  if (!isShortenable) return <ProfileBody sections={sections} />;
  if (isExpanded) {
    return (
      <ScrollableContent canScroll={canScroll}>
        <ProfileBody sections={sections} />
        <ExpandButton isExpanded onPress={() => onExpandedChange(false)} />
      </ScrollableContent>
    );
  }
  return (
    <>
      <ProfileBody sections={sections} lines={maxLines} shortenedText={shortenedText} />
      <ExpandButton isExpanded={false} onPress={() => onExpandedChange(true)} />
    </>
  );
}

/**
 * The card of a role's profile: a header, the role's texts, and an optional footer. Long texts are
 * shortened. To find out where, the card measures invisible copies of the texts.
 */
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
  const { layout, maxLines, shortenedText, measureHeader, measureFooter, measurerProps } =
    useCardHeights({ contentKey, hasFooter: !!footer, maxHeight, onHeightChange });

  /** The `contentKey` of the texts that the user has expanded. New texts are shortened again. */
  const [expandedContentKey, setExpandedContentKey] = useState<string>();
  const isExpanded = expanded ?? expandedContentKey === contentKey;
  const changeExpanded = (nextExpanded: boolean) => {
    setExpandedContentKey(nextExpanded ? contentKey : undefined);
    onExpandedChange?.(nextExpanded);
  };

  const header = (
    <ProfileCardHeader profile={profile} onCreatorPress={onCreatorPress} onLayout={measureHeader} />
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
      {layout === 'cramped' ? (
        <ScrollableContent>
          {header}
          {hasTexts ? <ProfileBody sections={sections} /> : null}
        </ScrollableContent>
      ) : (
        <>
          {header}
          {hasTexts ? (
            <ProfileTexts
              sections={sections}
              isShortenable={layout === 'shortenable'}
              isExpanded={expandable && isExpanded}
              canScroll={bodyScrollEnabled}
              maxLines={maxLines}
              shortenedText={shortenedText}
              onExpandedChange={changeExpanded}
            />
          ) : null}
        </>
      )}
      {hasTexts ? <TextHeightMeasurer sections={sections} {...measurerProps} /> : null}
      {/* The footer is outside the scroll views, so that it is always visible. */}
      {footer ? (
        <View onLayout={measureFooter} style={{ marginTop: CARD_SPACING.footer }}>
          {footer}
        </View>
      ) : null}
    </GlassBox>
  );
}
